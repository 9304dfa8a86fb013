#include "engine/net/NetClient.h"
#include "engine/net/NetSession.h"
#include "engine/scene/Time.h"

static constexpr int MaxNonsense = 100; // bad messages in a packet

// ---- Begin and end

bool NetClient::Start(const std::string& address, uint16_t port) {
    NetSession& session = NetSession::Get();
    _lastHeard = Time::Real();
    if (session.host.IsRunning()) {
        if (!session.host.AddOwnClient()) return false;
        _connection = NetHost::OwnClient; // start hooks on the host need the connection already
        Join();
        return true;
    }
    _socket = Socket::Connect(address, port);
    if (!_socket) return false;
    session.port = port;
    _outbox = {_socket.get(), Socket::FirstPeer};
    _farewell = Farewell::LineBroke;
    return true;
}

void NetClient::Stop() {
    NetObjects& objects = NetSession::Get().objects;
    for (uint32_t id : objects.All()) objects.Stop(id, NetSide::Client);
    _run++;
    _outbox = {nullptr, Socket::FirstPeer};
    _socket = nullptr;
    _connection = {};
    _scenes.clear();
}

void NetClient::Join() {
    NetSession& session = NetSession::Get();
    for (PlacedScene& scene : session.objects.placed) {
        scene.isReported = true;
        _scenes.insert(scene.name);
    }
    MessageWriter& message = session.Begin(NetMessage::Join);
    message.UInt(session.Version());
    message.UInt(_scenes.size());
    for (const std::string& scene : _scenes) WriteWire(message, scene);
    _outbox.Add(message);
}

double NetClient::HostSilence() const { return _socket ? Time::Real() - _lastHeard : 0; }

// ---- Messages

void NetClient::SendCall(bool reliable) { _outbox.Add(NetSession::Get().message, reliable); }

void NetClient::Send() {
    _outbox.Send();
    if (_socket) _socket->Flush();
}

// A scene that was loaded again counts as a new scene for the host, too.
void NetClient::ReportScenes() {
    NetSession& session = NetSession::Get();
    auto& placed = session.objects.placed;
    auto report = [&](const std::string& scene, bool isLoaded) {
        MessageWriter& message = session.Begin(NetMessage::Scene);
        WriteWire(message, scene);
        WriteWire(message, isLoaded);
        _outbox.Add(message);
    };
    std::erase_if(_scenes, [&](const std::string& name) {
        bool isThere = std::ranges::any_of(
            placed, [&](const PlacedScene& scene) { return scene.isReported && scene.name == name; });
        if (!isThere) report(name, false);
        return !isThere;
    });
    for (PlacedScene& scene : placed) {
        if (std::exchange(scene.isReported, true)) continue;
        _scenes.insert(scene.name);
        report(scene.name, true);
    }
}

void NetClient::Receive() {
    NetSession& session = NetSession::Get();
    if (session.clientState == NetState::Stopped) return;
    uint32_t run = _run;
    if (!_socket) {
        session.host.TakeForOwnClient(_fromOwnHost);
        Read(_fromOwnHost.data(), _fromOwnHost.size());
    } else {
        _inbox.Clear();
        _socket->Receive(_inbox);
        for (size_t i = 0; i < _inbox.events.size() && run == _run; i++) {
            auto [kind, peer, begin, size, farewell] = _inbox.events[i];
            _lastHeard = Time::Real();
            if (kind == Inbox::Received) {
                Read(_inbox.bytes.data() + begin, size);
            } else if (kind == Inbox::Opened) {
                Join();
            } else {
                _farewell = farewell;
                Network::StopClient();
            }
        }
    }
    if (run == _run && session.clientState == NetState::Started) ReportScenes();
}

void NetClient::Read(const uint8_t* data, size_t size) {
    uint32_t run = _run;
    MessageReader packet(data, size);
    auto read = [&](MessageReader& message) {
        if (run == _run) ReadOne(message);
        return run == _run;
    };
    for (int bad = 1; !NetSession::Get().ReadMessages(packet, read); bad++)
        if (bad == MaxNonsense) return Network::StopClient();
}

void NetClient::ReadOne(MessageReader& message) {
    NetSession& session = NetSession::Get();
    NetObjects& objects = session.objects;
    auto kind = ReadWire<NetMessage>(message);
    if (kind == NetMessage::Joined) return ReadJoined(message);
    if (session.clientState != NetState::Started) return; // unreliable messages may come early
    if (kind == NetMessage::Call) {
        objects.ReadCall(message, NetSide::Client, _connection);
    } else if (kind == NetMessage::Value) {
        objects.ReadValue(message);
    } else if (kind == NetMessage::Enter) {
        StartAll(objects.ReadGroups(message));
    } else if (kind == NetMessage::Leave) {
        ReadLeave(message);
    } else if (kind == NetMessage::Clock) {
        session.clock.Read(message, _socket ? _socket->RoundTrip(Socket::FirstPeer) / 2 : 0);
    } else {
        throw BadMessage("only clients send this");
    }
}

void NetClient::ReadJoined(MessageReader& message) {
    NetSession& session = NetSession::Get();
    if (session.clientState != NetState::Starting) throw BadMessage("the host lets a client in twice");
    uint32_t run = _run;
    _connection = ReadWire<Connection>(message);
    NetClock clock = session.clock;
    clock.Read(message, 0);
    if (_socket) session.clock = clock;
    std::vector<uint32_t> members = session.objects.ReadGroups(message);
    session.clientState = NetState::Started;
    StartAll(members);
    if (run == _run) session.Raise(session.onClientState, NetState::Started);
}

void NetClient::StartAll(const std::vector<uint32_t>& members) {
    uint32_t run = _run;
    for (uint32_t id : members)
        if (run == _run) NetSession::Get().objects.Start(id, NetSide::Client);
}

void NetClient::ReadLeave(MessageReader& message) {
    NetSession& session = NetSession::Get();
    bool destroys = ReadWire<bool>(message);
    auto ids = ReadWire<std::vector<uint32_t>>(message);
    uint32_t run = _run;
    for (uint32_t id : ids) session.objects.Stop(id, NetSide::Client);
    if (run != _run || session.host.IsRunning()) return; // the host removes its objects itself
    for (uint32_t id : ids) {
        NetObject* object = session.objects.Find(id);
        if (!object) continue;
        if (destroys)
            session.objects.DestroyAlone(*object->object);
        else
            session.objects.Remove(*object);
    }
}
