#include "engine/net/NetComponent.h"
#include "engine/core/Format.h"
#include "engine/net/NetSession.h"
#include "engine/scene/Scene.h"

FIELDS(NetComponent)

bool NetComponent::IsServer() const { return _net && _net->server != NetPhase::Off; }
bool NetComponent::IsClient() const { return _net && _net->client != NetPhase::Off; }
Connection NetComponent::Owner() const { return _net ? _net->owner : Connection{}; }
bool NetComponent::IsOwner() const {
    return _net && _net->owner && _net->owner == Network::LocalConnection();
}
bool NetComponent::IsStopping() const { return (_net && _net->isLeaving) || IsDestroying(); }
uint32_t NetComponent::NetId() const { return _net ? _net->id : 0; }
bool NetComponent::IsInitialReport() { return NetSession::Get().objects.isReportingInitial; }

void NetComponent::Describe(std::string& text) const {
    for (const CallBase* call = _calls; call; call = call->Next()) text += Format("call {}\n", call->Shape());
    for (const SyncBase* value = _values; value; value = value->Next())
        text += Format("value {} {}\n", value->Id(), value->Shape());
}

void NetComponent::Unregister() {
    if (!_net) return;
    NetSession& session = NetSession::Get();
    if (!object.IsDestroying()) return session.objects.Drop(*this);
    uint32_t id = _net->id;
    if (_net->server == NetPhase::On) {
        session.objects.Stop(id, NetSide::Server);
        Scene* scene = object.GetScene();
        bool isUnloaded = scene && !scene->IsLoaded() && !scene->Name().empty(); // what persists has no name
        if (_net) session.host.TellGone(*_net, isUnloaded);
    }
    session.objects.Stop(id, NetSide::Client);
    if (_net) session.objects.Remove(*_net);
}
