#include "engine/net/NetHost.h"
#include "engine/core/Log.h"
#include "engine/net/NetSession.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include <algorithm>

static constexpr double ClockInterval = 1; // seconds

// ---- Begin and end

bool NetHost::Start(uint16_t port) {
    if (port != Network::NoPort && !(_socket = Socket::Listen(port))) {
        LogWarning("Port {} is taken", port);
        return false;
    }
    _isRunning = true;
    NetSession::Get().clock.Start(0);
    _nextClock = 0;
    return true;
}

void NetHost::Stop() {
    NetObjects& objects = NetSession::Get().objects;
    for (uint32_t id : objects.All()) objects.Stop(id, NetSide::Server);
    _run++;
    _entering = 0;
    _entered.clear();
    _changes.clear();
    for (Object* object : _leaving) Destroy(object);
    _leaving.clear();
    _clients.clear();
    _socket = nullptr;
    _isRunning = false;
}

// ---- Clients

NetHost::Client* NetHost::Find(Connection connection) {
    for (auto& client : _clients)
        if (client->connection == connection) return client.get();
    return nullptr;
}

bool NetHost::Has(Connection connection) const {
    return std::ranges::any_of(_clients, [&](auto& client) {
        return client->connection == connection && client->phase != Phase::Connected;
    });
}

std::vector<Connection> NetHost::Connections() const {
    std::vector<Connection> connections;
    for (auto& client : _clients)
        if (client->phase != Phase::Connected) connections.push_back(client->connection);
    return connections;
}

std::string NetHost::Address(Connection connection) const {
    if (connection == OwnClient) return "127.0.0.1";
    return _socket ? _socket->Address(connection.id) : "";
}

static std::string_view WithoutPort(std::string_view address) { return address.substr(0, address.find(':')); }

bool NetHost::MayJoin(Connection connection) const {
    auto& mayJoin = NetSession::Get().mayJoin;
    bool may = mayJoin ? mayJoin(connection) : Address(connection).starts_with("127.");
    std::string from = Address(connection); // none if the connection has ended already
    if (!may && !from.empty())
        NetSession::Get().Tell(Format("The client at {} may not join", WithoutPort(from)));
    return may;
}

bool NetHost::AddOwnClient() {
    DropOwnClient(); // the client of the last session may still be listed
    if (!MayJoin(OwnClient)) return false;
    _clients.push_back(std::make_unique<Client>(Client{OwnClient, Outbox(nullptr, OwnClient.id)}));
    return true;
}

void NetHost::Kick(Connection connection, Farewell farewell) {
    if (connection == OwnClient) return Network::StopClient();
    Drop(connection);
    if (_socket) _socket->Close(connection.id, farewell);
}

void NetHost::TakeSeat(Connection connection) {
    if (Client* client = Find(connection)) client->hasSeat = true;
}

void NetHost::KeepSeat(Connection connection) {
    if (Client* client = Find(connection)) client->keepsSeat = true;
}

void NetHost::Drop(Connection connection) {
    Client* client = Find(connection);
    if (!client) return;
    bool wasIn = client->phase != Phase::Connected;
    std::erase_if(_clients, [&](auto& other) { return other.get() == client; });
    if (!wasIn) return;
    NetSession& session = NetSession::Get();
    uint32_t run = _run;
    for (uint32_t id : session.objects.All()) {
        NetObject* object = session.objects.Find(id);
        if (!object || object->owner != connection || !object->object) continue;
        Despawn(*object->object);
        if (run != _run) return;
    }
    session.Raise(session.onConnection, connection, false);
}

// ---- Objects

bool NetHost::MayChange(const Object& object, const char* change) const {
    if (!IsRunning()) LogWarning("\"{}\" wasn't {}: the server is not active", object.Name(), change);
    return IsRunning();
}

void NetHost::Spawn(Object& object, Connection owner) {
    NetObjects& objects = NetSession::Get().objects;
    NetObject* known = objects.Find(object);
    if (!MayChange(object, "spawned")) return;
    if (known && known->group) return LogWarning("\"{}\" is in the session already", object.Name());
    if (!object.Plan() || !object.Get<NetComponent>())
        return LogError(
            "\"{}\" can't be spawned: it must be a copy of a template, with a networked component",
            object.Name());
    Enter(objects.NextGroup(), {object.Plan()->Path(), false, {}}, NetObjects::OfCopy(object), owner);
}

void NetHost::StartPlacedScenes() {
    NetObjects& objects = NetSession::Get().objects;
    uint32_t run = _run;
    for (size_t i = 0; i < objects.placed.size() && run == _run; i++) { // hooks may load more
        PlacedScene& scene = objects.placed[i];
        if (scene.group) continue;
        scene.group = objects.NextGroup();
        Enter(scene.group, {scene.name, true, {}}, {scene.objects.begin(), scene.objects.end()}, {});
    }
}

void NetHost::Enter(uint32_t number, NetGroup entering, const std::vector<Object*>& members,
                    Connection owner) {
    NetObjects& objects = NetSession::Get().objects;
    uint32_t run = _run;
    NetGroup& group = objects.groups[number] = std::move(entering);
    for (Object* member : members) {
        NetObject* object = member ? &objects.Number(*member) : nullptr;
        group.members.push_back(object ? object->id : 0);
        if (!object) continue;
        object->group = number;
        object->owner = owner;
    }
    _entered.push_back(number);
    _entering++;
    std::vector<uint32_t> starting = group.members;
    for (uint32_t id : starting) objects.Start(id, NetSide::Server);
    if (run == _run && --_entering == 0) SendEntered();
}

void NetHost::SendEntered() {
    NetObjects& objects = NetSession::Get().objects;
    std::vector<uint32_t> groups = std::exchange(_entered, {});
    for (auto& client : _clients) {
        if (client->phase != Phase::Joined) continue;
        SendGroups(*client, groups);
        client->outbox.Release();
    }
    for (uint32_t number : groups) objects.ForgetChanges(number);
}

void NetHost::SendGroups(Client& client, const std::vector<uint32_t>& groups) {
    std::vector<uint32_t> seen;
    for (uint32_t group : groups)
        if (Sees(client, group)) seen.push_back(group);
    if (seen.empty()) return;
    MessageWriter& message = NetSession::Get().Begin(NetMessage::Enter);
    NetSession::Get().objects.WriteGroups(message, seen);
    client.outbox.Add(message);
}

// All clients see spawned objects. Only clients that have loaded a scene see the objects placed in that scene.
bool NetHost::Sees(const Client& client, uint32_t number) const {
    if (!number) return true;
    auto& groups = NetSession::Get().objects.groups;
    auto group = groups.find(number);
    return group != groups.end() && (!group->second.isPlaced || client.scenes.contains(group->second.source));
}

void NetHost::Despawn(Object& object) {
    NetObjects& objects = NetSession::Get().objects;
    if (!MayChange(object, "despawned")) return;
    std::vector<uint32_t> ids;
    for (Object* part : NetObjects::In(object))
        if (NetObject* known = objects.Find(*part); known && known->group) ids.push_back(known->id);
    if (ids.empty()) return LogWarning("\"{}\" wasn't despawned: it isn't in the session", object.Name());
    std::erase_if(ids, [&](uint32_t id) { return objects.Find(id)->server != NetPhase::On; });
    if (ids.empty()) return; // the object is being despawned already
    uint32_t run = _run;
    for (uint32_t id : ids) objects.Stop(id, NetSide::Server);
    if (run != _run) return;
    for (Component* component : object.AllInChildren<Component>()) component->StopRoutines();
    MessageWriter& message = NetSession::Get().Begin(NetMessage::Leave);
    WriteWire(message, true);
    WriteWire(message, ids);
    PostToAll();
    _leaving.push_back(&object);
}

void NetHost::TellGone(const NetObject& object, bool isUnloaded) {
    if (!IsRunning()) return;
    MessageWriter& message = NetSession::Get().Begin(NetMessage::Leave);
    WriteWire(message, !isUnloaded);
    WriteWire(message, std::vector{object.id});
    PostToAll();
}

// ---- Messages

void NetHost::Post(Client& client, bool reliable) {
    const MessageWriter& message = NetSession::Get().message;
    if (client.phase == Phase::Connected) return;
    if (reliable && (_entering > 0 || client.phase == Phase::Entering))
        client.outbox.Hold(message);
    else
        client.outbox.Add(message, reliable);
}

void NetHost::PostToAll(uint32_t group) {
    for (auto& client : _clients)
        if (client->phase == Phase::Joined && Sees(*client, group)) Post(*client, true);
}

void NetHost::SendCall(const NetComponent& from, const ObserverOptions& options) {
    const NetObject* about = NetSession::Get().objects.Find(from.object);
    for (auto& client : _clients) {
        if (options.skipHost && client->connection == OwnClient) continue;
        if (options.skipOwner && client->connection == from.Owner()) continue;
        if (Sees(*client, about->group)) Post(*client, !options.unreliable);
    }
}

void NetHost::SendCall(Connection to, bool reliable) {
    if (Client* client = Find(to)) Post(*client, reliable);
}

void NetHost::AddChange(NetComponent& owner, SyncBase& value) { _changes.push_back({&owner, &value}); }

void NetHost::SendChanges() {
    NetSession& session = NetSession::Get();
    std::swap(_changes, _changesToSend);
    for (Change& change : _changesToSend) {
        NetComponent* owner = change.owner;
        if (!owner || !owner->IsServer() || !change.value->_isWaiting) continue;
        MessageWriter& message = session.Begin(NetMessage::Value);
        WriteWire(message, NetTarget::Of(change.owner));
        message.Byte(change.value->_id);
        change.value->WriteChanges(message);
        change.value->ForgetChanges();
        PostToAll(session.objects.Find(owner->object)->group);
    }
    _changesToSend.clear();
}

void NetHost::Send() {
    if (!IsRunning()) return;
    NetSession& session = NetSession::Get();
    if (Time::Real() >= _nextClock) {
        _nextClock = Time::Real() + ClockInterval;
        MessageWriter& message = session.Begin(NetMessage::Clock);
        session.clock.Write(message);
        for (auto& client : _clients)
            if (client->phase == Phase::Joined && client->connection != OwnClient)
                client->outbox.Add(message, false);
    }
    for (auto& client : _clients) client->outbox.Send();
    if (_socket) _socket->Flush();
}

void NetHost::TakeForOwnClient(std::vector<uint8_t>& packet) {
    packet.clear();
    if (Client* client = Find(OwnClient)) client->outbox.Take(packet);
}

void NetHost::Receive() {
    if (!IsRunning()) return;
    NetSession& session = NetSession::Get();
    uint32_t run = _run;
    if (session.clientState == NetState::Stopped) DropOwnClient();
    StartPlacedScenes();
    if (run != _run) return;

    session.client.TakeForHost(_fromOwnClient);
    ReadFromOwnClient(_fromOwnClient.data(), _fromOwnClient.size());
    if (run != _run) return;
    _inbox.Clear();
    if (_socket) _socket->Receive(_inbox);
    for (size_t i = 0; i < _inbox.events.size() && run == _run; i++) {
        auto [kind, peer, begin, size, farewell] = _inbox.events[i];
        Client* client = Find({peer});
        if (kind == Inbox::Opened) {
            Admit({peer});
        } else if (kind == Inbox::Received && client) {
            auto packet = _inbox.bytes.begin() + static_cast<ptrdiff_t>(begin);
            client->unread.insert(client->unread.end(), packet, packet + static_cast<ptrdiff_t>(size));
        } else if (kind == Inbox::Closed && client) {
            if (client->phase == Phase::Joined) Hear({peer}); // what a guest sent before leaving still counts
            if (run == _run) Drop({peer});
        }
    }
    if (run == _run) HearGuests();
}

void NetHost::ReadFromOwnClient(const uint8_t* data, size_t size) {
    uint32_t run = _run;
    MessageReader packet(data, size);
    auto read = [&](MessageReader& message) {
        if (run == _run && Find(OwnClient)) ReadOne(OwnClient, message);
        return true;
    };
    while (!NetSession::Get().ReadMessages(packet, read)) {
    }
}
