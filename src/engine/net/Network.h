#pragma once
#include "engine/core/Event.h"
#include "engine/net/Connection.h"

class Object;

enum class NetState : uint8_t { Stopped, Starting, Started, Stopping };

// The session: one host, whose process is server and client at once, and clients on the same device.
class Network {
public:
    // False when the port is taken or the address can't be used; nothing is started then.
    static bool StartServer(uint16_t port);
    static constexpr uint16_t NoPort = 0; // for a host whom nobody can join
    // The host's own client connects within the process; the address doesn't matter then.
    static bool StartClient(const std::string& address, uint16_t port);
    // Both may be called at any time, also from within their own callbacks; if nothing is running, they do nothing. The
    // objects that entered the session first stop first. StopServer stops the host's client before the server.
    static void StopClient();
    static void StopServer();

    // Where the host of this session listens, as this peer knows it.
    static uint16_t Port();
    static NetState ServerState();
    static NetState ClientState();
    static bool IsServer() { return ServerState() == NetState::Started; }
    static bool IsClient() { return ClientState() == NetState::Started; }

    // Started is raised when all objects that are in the session by then have started.
    static Event<NetState>& OnClientState();
    // Raised on the host when a client was let in or has left.
    static Event<Connection, bool>& OnConnection();

    // Something that only peers with the same game data have in common. Peers also compare their calls and values.
    static void SetDataVersion(uint64_t version);
    // Decides who may join; asked once for each connection. By default only addresses of this device may.
    static void SetAuthenticator(std::function<bool(Connection)> mayJoin);
    static std::vector<Connection> Connections();
    static void Kick(Connection connection, Farewell farewell = Farewell::LineBroke);
    // The guest plays now. Guests who join and never play lose their place to others.
    static void TakeSeat(Connection connection);
    // The guest has done something. When all seats are taken, guests who have never done anything lose theirs to others.
    static void KeepSeat(Connection connection);
    static Connection LocalConnection(); // of this peer's client
    // Why this peer's client was disconnected last.
    static Farewell LastFarewell();
    // Seconds of real time since this guest heard from its host, who speaks at least once a second. 0 on the host.
    static double HostSilence();

    // ---- Objects (host only)
    // Puts a copy of a template into the session on all peers, together with the networked objects that the template
    // contains. Other objects inside the copy are spawned afterwards, each by itself.
    static void Spawn(Object* object, Connection owner = {});
    // Takes the object out of the session, with all networked objects in it, and destroys it on all peers. Here that
    // happens in the next frame, when the host's client has heard of it; Destroy does the same at once. The object's
    // routines end at once.
    static void Despawn(Object* object);
    static Object* Find(uint32_t netId);

    // ---- Ticks: the clock that all peers share. It runs in real time, and stands still while the game is paused.
    static uint32_t Tick();
    static double TickTime(); // seconds, including the part of the present tick that has passed
    static double SecondsSince(uint32_t tick); // negative if the tick is in the future
    // The length of this frame in ticks. An object that follows received poses goes this share of the way in the frame.
    static float TicksInFrame();
    static int TickRate();
    // Raised before and after value changes are sent.
    static Event<>& OnTick();
    static Event<>& OnAfterTick();

    // Bytes of messages that have left this process; for measuring.
    static uint64_t SentBytes();
    // Calls that this host didn't carry out because their sender mustn't send them.
    static uint64_t RefusedCalls();
};
