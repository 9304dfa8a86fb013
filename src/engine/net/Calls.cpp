/*
 * The part of remote calls that doesn't depend on argument types. A call enters its component's
 * list when it is constructed, and Find looks it up there when a message comes in. For sending,
 * Begin opens the message, the typed code appends the arguments, and one of the Send functions
 * passes it on; they must follow in this order, because the session holds the message in between.
 */
#include "engine/net/Calls.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/net/NetSession.h"
#include "engine/net/NumberedList.h"

CallBase::CallBase(NetComponent* owner, int id, Direction direction, const Kind& kind)
    : _owner(owner), _kind(kind), _id(static_cast<uint8_t>(id)), _direction(direction) {
    // 0 means that the number was free; otherwise the result is a number that still is.
    int free = NumberedList::Add(owner->_calls, *this);
    _isUsable = !free;
    if (free)
        LogError("{} has two calls with the number {}: the second can't be used. The next free number is {}",
                 owner->GetType().name, id, free);
}

const CallBase* CallBase::Find(const NetComponent& component, uint8_t id, bool toServer) {
    // A number that belongs to the other direction gives null, like an unknown one.
    for (const CallBase* call = component._calls; call; call = call->_next)
        if (call->_id == id) return (call->_direction == Direction::ToServer) == toServer ? call : nullptr;
    return nullptr;
}

std::string CallBase::Shape() const {
    return Format("{} {} {}", _id, static_cast<int>(_direction), _kind.shape());
}

MessageWriter* CallBase::Begin() const {
    bool toServer = _direction == Direction::ToServer;
    if (!_isUsable || !(toServer ? _owner->IsClient() : _owner->IsServer())) {
        LogWarning("{}, call {}: the {} is not active, so nothing was sent", _owner->GetType().name, _id,
                   toServer ? "client" : "server");
        return nullptr;
    }
    MessageWriter& message = NetSession::Get().Begin(NetMessage::Call);
    // Component first, then the call's number: the number means something only within its
    // component.
    WriteWire(message, NetTarget::Of(Ref(_owner)));
    message.Byte(_id);
    return &message;
}

void CallBase::SendToServer(bool reliable) { NetSession::Get().client.SendCall(reliable); }
void CallBase::SendToTarget(Connection target, bool reliable) {
    NetSession::Get().host.SendCall(target, reliable);
}
void CallBase::SendToObservers(const ObserverOptions& options) const {
    NetSession::Get().host.SendCall(*_owner, options);
}
void CallBase::CountRefusal() { NetSession::Get().refusedCalls++; }
