#include "engine/core/Format.h"
#include "engine/net/NetHost.h"
#include "engine/net/NetSession.h"
#include "engine/scene/TimeLimit.h"
#include <algorithm>
#include <chrono>
#include <limits>

// What the host hears from its clients. Any process on this device can connect and send any bytes.

// How many scenes a client may report, and how long their names may be.
static constexpr size_t MaxScenes = 100, MaxSceneName = 100;

// Guests who play, guests who have joined but don't play yet, and connections that haven't joined yet. When there are
// too many of these, the oldest one that has said nothing is closed. Those who asked to join wait their turn, one in each
// frame, and there is room for a crowd of them.
static constexpr long MaxGuests = 16, MaxNewcomers = 100, MaxWaiting = 300;
static constexpr double TimeToJoin = 5; // seconds
// How long a newcomer may take until it plays: a slow device builds a whole island first. While others wait for a
// place, the oldest newcomer has less time, and so has the oldest guest who plays but has done nothing yet.
static constexpr double TimeToPlay = 60, ShortTimeToPlay = 10;
// In each frame, all guests together get this much time, and each guest this many messages.
static constexpr std::chrono::nanoseconds GuestTime = std::chrono::milliseconds(8);
static constexpr int MaxMessages = 1000;
static constexpr size_t MaxUnread = 1 << 20; // bytes
static constexpr int MaxBadMessages = 5;

void NetHost::Admit(Connection guest) {
    if (!MayJoin(guest)) return _socket->Close(guest.id, Farewell::LineBroke);
    auto isWaiting = [](auto& client) { return client->phase == Phase::Connected; };
    auto isSilent = [&](auto& client) { return isWaiting(client) && client->unread.empty(); };
    if (std::ranges::count_if(_clients, isWaiting) >= MaxWaiting) {
        auto oldest = std::ranges::find_if(_clients, isSilent);
        if (oldest == _clients.end()) return _socket->Close(guest.id, Farewell::LineBroke);
        Kick((*oldest)->connection);
    }
    _clients.push_back(std::make_unique<Client>(
        Client{.connection = guest, .outbox = Outbox(_socket.get(), guest.id), .since = Time::Real()}));
}

// Who joins without ever playing must not keep others out, nor who takes a seat and does nothing. A guest who finds no
// room is heard as soon as there is some.
bool NetHost::HasRoom() {
    auto isNew = [](const std::unique_ptr<Client>& client) {
        return client->phase == Phase::Joined && !client->hasSeat && client->connection != OwnClient;
    };
    auto isIdle = [](const std::unique_ptr<Client>& client) { return client->hasSeat && !client->keepsSeat; };
    if (std::ranges::count_if(_clients, isNew) >= MaxNewcomers) return MakeRoom(isNew);
    bool isFull = std::ranges::count_if(_clients, &Client::hasSeat) >= MaxGuests;
    return !isFull || std::ranges::none_of(_clients, isIdle) || MakeRoom(isIdle);
}

// Sends the oldest such guest away. Returns false while that guest still has time.
bool NetHost::MakeRoom(bool (*isInTheWay)(const std::unique_ptr<Client>& client)) {
    auto oldest = std::ranges::min_element(_clients, {}, [&](auto& client) {
        return isInTheWay(client) ? client->since : std::numeric_limits<double>::infinity();
    });
    if (Time::Real() - (*oldest)->since < ShortTimeToPlay) return false;
    End((*oldest)->connection, "it doesn't play, and others wait");
    return true;
}

void NetHost::HearGuests() {
    uint32_t run = _run;
    bool isSomebodyNew = false;
    // If a guest leaves during the loop, the next guest is skipped and heard in the next frame. Only one new guest is let
    // in a frame, because the host sends the whole world to each.
    for (size_t i = 0; i < _clients.size() && run == _run; i++) {
        const Client& client = *_clients[i];
        Connection guest = client.connection;
        double passed = Time::Real() - client.since;
        if (guest == OwnClient) continue;
        if (client.phase == Phase::Joined && !client.hasSeat && passed > TimeToPlay)
            End(guest, "it doesn't play");
        else if (client.phase == Phase::Joined)
            Hear(guest);
        else if (client.unread.empty() && passed > TimeToJoin)
            Kick(guest);
        else if (!client.unread.empty() && !std::exchange(isSomebodyNew, true) && HasRoom())
            Hear(guest);
    }
}

// Messages that don't fit into the guest's share of the frame wait for the next frame.
void NetHost::Hear(Connection guest) {
    uint32_t run = _run;
    int left = MaxMessages;
    TimeLimit limit(GuestTime / std::ssize(_clients));
    _reading.clear();
    std::swap(_reading, Find(guest)->unread);
    MessageReader packet(_reading.data(), _reading.size());
    bool isSound = NetSession::Get().ReadMessages(packet, [&](MessageReader& message) {
        ReadOne(guest, message);
        return run == _run && Find(guest) && --left > 0 && !limit.IsReached();
    });
    Client* client = run == _run ? Find(guest) : nullptr;
    if (!client) return;
    if (!isSound) {
        client->badMessages++;
        if (client->phase == Phase::Connected || client->badMessages >= MaxBadMessages)
            End(guest, "it sends what no game would");
    } else if (packet.Left() > MaxUnread) {
        End(guest, "it sends more than can be read");
    } else {
        client->unread.assign(_reading.end() - static_cast<ptrdiff_t>(packet.Left()), _reading.end());
    }
}

void NetHost::End(Connection guest, const char* reason, Farewell farewell) {
    NetSession::Get().Tell(Format("A guest was sent away: {}", reason));
    Kick(guest, farewell);
}

// ---- Messages of guests and of the host's own client

void NetHost::ReadOne(Connection from, MessageReader& message) {
    Client& client = *Find(from);
    auto kind = ReadWire<NetMessage>(message);
    if (kind == NetMessage::Join) return Join(client, message);
    if (client.phase != Phase::Joined) throw BadMessage("a client hasn't joined yet");
    if (kind == NetMessage::Call)
        NetSession::Get().objects.ReadCall(message, NetSide::Server, from);
    else if (kind == NetMessage::Scene)
        ReadScene(client, message);
    else
        throw BadMessage("only the host may send this");
}

static std::string ReadSceneName(MessageReader& message) {
    auto name = ReadWire<std::string>(message);
    if (name.size() > MaxSceneName) throw BadMessage("a scene's name is too long");
    return name;
}

void NetHost::Join(Client& client, MessageReader& message) {
    Connection connection = client.connection;
    if (client.phase != Phase::Connected) throw BadMessage("a client joins twice");
    if (message.UInt() != NetSession::Get().Version())
        return End(connection, "it has another version of the game", Farewell::OtherVersion);
    for (uint64_t count = message.UInt(MaxScenes); count > 0; count--)
        client.scenes.insert(ReadSceneName(message));
    message.End();
    if (connection != OwnClient && std::ranges::count_if(_clients, &Client::hasSeat) >= MaxGuests)
        return End(connection, "the game is full", Farewell::GameIsFull);

    // Objects that the game adds for the new client are part of the first message to that client.
    NetSession& session = NetSession::Get();
    uint32_t run = _run;
    client.phase = Phase::Entering;
    client.since = Time::Real();
    _entering++;
    session.Raise(session.onConnection, connection, true);
    if (run != _run) return;
    if (--_entering == 0) SendEntered();
    SendChanges();
    Client* joined = Find(connection);
    if (!joined) return;
    std::vector<uint32_t> groups;
    for (auto& [number, group] : session.objects.groups)
        if (Sees(*joined, number)) groups.push_back(number);
    MessageWriter& welcome = session.Begin(NetMessage::Joined);
    WriteWire(welcome, connection);
    session.clock.Write(welcome);
    session.objects.WriteGroups(welcome, groups);
    joined->phase = Phase::Joined;
    joined->outbox.Add(welcome);
    joined->outbox.Release();
}

void NetHost::ReadScene(Client& client, MessageReader& message) {
    std::string scene = ReadSceneName(message);
    bool isLoaded = ReadWire<bool>(message);
    message.End();
    if (!isLoaded) return void(client.scenes.erase(scene));
    if (client.scenes.size() >= MaxScenes) throw BadMessage("a client has too many scenes");
    SendChanges(); // to clients that see the scene already
    client.scenes.insert(scene);
    for (auto& [number, group] : NetSession::Get().objects.groups)
        if (group.isPlaced && group.source == scene) SendGroups(client, {number});
}
