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
    // The host's own client joins in the process, whatever the address.
    static bool StartClient(const std::string& address, uint16_t port);
    // May be called at any time, also from within their own callbacks; stopping what is stopped does nothing. What
    // entered the session first stops first. Stopping the server stops the host's client before.
    static void StopClient();
    static void StopServer();

    static NetState ServerState();
    static NetState ClientState();
    static bool IsServer() { return ServerState() == NetState::Started; }
    static bool IsClient() { return ClientState() == NetState::Started; }

    // Started is reported when everything that is in the session then has started.
    static Event<NetState>& OnServerState();
    static Event<NetState>& OnClientState();
    // On the host: a client was let in, or has gone.
    static Event<Connection, bool>& OnConnection();
    // After the last side has stopped and the session's statics are back at their initial values.
    static Event<>& OnSessionEnd();

    // Who may join; asked once per connection. Only this device's addresses unless set otherwise.
    static void SetAuthenticator(std::function<bool(Connection)> mayJoin);
    static std::vector<Connection> Connections();
    static void Kick(Connection connection);
    static Connection LocalConnection(); // of this peer's client

    // ---- Objects (host only)
    // Makes a copy of a template part of the session on all peers, with the networked objects that the template has in
    // it. What else was put inside is spawned by itself, afterwards.
    static void Spawn(Object* object, Connection owner = {});
    // Takes it out, with all networked objects in it, and destroys it everywhere: here in the next frame, when the
    // host's client has heard of it. Destroy does the same at once.
    static void Despawn(Object* object);
    // Of the object and the networked ones in it.
    static void SetOwner(Object* object, Connection owner);
    static Object* Find(uint32_t netId);

    // ---- Ticks: the clock that all peers share. It goes on while the game's time stands still.
    static uint32_t Tick();
    static double TickTime();                  // seconds, with the part of the running tick
    static double SecondsSince(uint32_t tick); // less than none when that is yet to come
    // So many ticks the running frame is long. Who is shown where he was told to be goes this share of the way in it.
    static float TicksInFrame();
    static int TickRate();
    static void SetTickRate(int perSecond);
    // Before value changes are sent, and after.
    static Event<>& OnTick();
    static Event<>& OnAfterTick();

    // Bytes of messages that have left this process; for measuring.
    static uint64_t SentBytes();
    // Calls that this host didn't carry out because their sender mustn't send them.
    static uint64_t RefusedCalls();
};
