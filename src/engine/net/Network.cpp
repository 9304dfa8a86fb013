#include "engine/net/Network.h"
#include "engine/core/Log.h"
#include "engine/net/Session.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"

// ---- Begin and end

static bool MayStart(NetState state, const char* side) {
    const char* problem = Session::Get().isEnding      ? "the last session is still ending"
                          : state != NetState::Stopped ? "it runs already"
                                                       : nullptr;
    if (problem) LogWarning("The {} wasn't started: {}", side, problem);
    return !problem;
}

bool Network::StartServer(uint16_t port) {
    Session& session = Session::Get();
    if (!MayStart(session.serverState, "server") || !session.host.Start(port)) return false;
    session.isOpen = true;
    session.serverState = NetState::Started;
    session.host.StartPlacedScenes();
    if (session.serverState == NetState::Started) session.Raise(session.onServerState, NetState::Started);
    return true;
}

bool Network::StartClient(const std::string& address, uint16_t port) {
    Session& session = Session::Get();
    if (!MayStart(session.clientState, "client") || !session.client.Start(address, port)) return false;
    session.isOpen = true;
    session.SetState(NetSide::Client, NetState::Starting);
    return true;
}

static void EndSession(Session& session) {
    bool isOver = session.serverState == NetState::Stopped && session.clientState == NetState::Stopped;
    if (!isOver || !std::exchange(session.isOpen, false)) return;
    session.objects.Clear();
    session.told.clear();
    World::Current().EndSession();
    session.isEnding = false; // a listener may begin the next one
    session.Raise(session.onEnd);
}

void Network::StopClient() {
    Session& session = Session::Get();
    if (session.clientState == NetState::Stopped || session.clientState == NetState::Stopping) return;
    bool wasEnding = std::exchange(session.isEnding, true);
    session.SetState(NetSide::Client, NetState::Stopping);
    session.client.Stop();
    session.SetState(NetSide::Client, NetState::Stopped);
    if (std::exchange(session.stopServerNext, false)) StopServer();
    EndSession(session);
    session.isEnding = wasEnding;
}

void Network::StopServer() {
    Session& session = Session::Get();
    if (session.serverState != NetState::Started) return;
    if (session.clientState == NetState::Stopping) {
        session.stopServerNext = true;
        return;
    }
    bool wasEnding = std::exchange(session.isEnding, true);
    StopClient();
    if (session.serverState == NetState::Started) { // callbacks may have done it
        session.SetState(NetSide::Server, NetState::Stopping);
        session.host.Stop();
        session.SetState(NetSide::Server, NetState::Stopped);
        EndSession(session);
    }
    session.isEnding = wasEnding;
}

static AtWorldEnd leave([] {
    Network::StopClient();
    Network::StopServer();
});

// ---- The frame

static void Receive() {
    Session& session = Session::Get();
    if (!session.isOpen) return;
    session.objects.ForgetGoneScenes();
    session.host.Receive();
    auto leaving = session.host.TakeLeaving();
    session.client.Receive();
    for (Object* object : leaving) Destroy(object);
}

static void Tick() {
    Session& session = Session::Get();
    if (!Network::IsServer() && !Network::IsClient()) return;
    session.clock.Advance(Time::RealDelta());
    while (session.isOpen && session.clock.NextTick()) {
        session.Raise(session.onTick);
        session.host.SendChanges();
        session.Raise(session.onAfterTick);
    }
}

static void Send() {
    Session& session = Session::Get();
    if (!session.isOpen) return;
    session.host.Send();
    session.client.Send();
}

static FramePart receive(FramePhase::Receive, &Receive);
static FramePart tick(FramePhase::Tick, &Tick);
static FramePart send(FramePhase::Send, &Send);
static AtSceneBuilt place([](Scene& scene) { Session::Get().objects.Place(scene); });

// ---- The rest is asked of the session

NetState Network::ServerState() { return Session::Get().serverState; }
NetState Network::ClientState() { return Session::Get().clientState; }
Event<NetState>& Network::OnServerState() { return Session::Get().onServerState; }
Event<NetState>& Network::OnClientState() { return Session::Get().onClientState; }
Event<Connection, bool>& Network::OnConnection() { return Session::Get().onConnection; }
Event<>& Network::OnSessionEnd() { return Session::Get().onEnd; }

void Network::SetAuthenticator(std::function<bool(Connection)> mayJoin) {
    Session::Get().mayJoin = std::move(mayJoin);
}
std::vector<Connection> Network::Connections() { return Session::Get().host.Connections(); }
void Network::Kick(Connection connection) { Session::Get().host.Kick(connection); }
Connection Network::LocalConnection() { return Session::Get().client.LocalConnection(); }

void Network::Spawn(Object* object, Connection owner) {
    if (object) Session::Get().host.Spawn(*object, owner);
}
void Network::Despawn(Object* object) {
    if (object) Session::Get().host.Despawn(*object);
}
void Network::SetOwner(Object* object, Connection owner) {
    if (object) Session::Get().host.SetOwner(*object, owner);
}
Object* Network::Find(uint32_t netId) {
    NetObject* found = Session::Get().objects.Find(netId);
    return found ? found->object.Get() : nullptr;
}

uint32_t Network::Tick() { return Session::Get().clock.Tick(); }
double Network::TickTime() { return Session::Get().clock.Seconds(); }
int Network::TickRate() { return Session::Get().clock.rate; }
void Network::SetTickRate(int perSecond) { Session::Get().clock.rate = std::max(1, perSecond); }
Event<>& Network::OnTick() { return Session::Get().onTick; }
Event<>& Network::OnAfterTick() { return Session::Get().onAfterTick; }
uint64_t Network::SentBytes() { return Session::Get().sentBytes; }
