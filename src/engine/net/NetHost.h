#pragma once
// The host's side of a session. For the sources of this folder only.

#include "engine/core/Ref.h"
#include "engine/net/Outbox.h"
#include "engine/net/Socket.h"
#include <set>
#include <utility>

class NetComponent;
class Object;
class SyncBase;
struct NetGroup;
struct NetObject;
struct ObserverOptions;

class NetHost {
public:
    static constexpr Connection OwnClient{1};

    bool Start(uint16_t port);
    void Stop();
    bool IsRunning() const { return _isRunning; }

    // False when the game doesn't let the host's client in.
    bool AddOwnClient();
    void DropOwnClient() { Drop(OwnClient); }
    void Kick(Connection connection, Farewell farewell = Farewell::LineBroke);
    void TakeSeat(Connection connection);
    void KeepSeat(Connection connection);
    bool Has(Connection connection) const;
    std::vector<Connection> Connections() const;
    std::string Address(Connection connection) const;

    void Spawn(Object& object, Connection owner);
    void Despawn(Object& object);
    // Clients destroy their copies of the object. If its scene was unloaded, the copies only leave the session.
    void TellGone(const NetObject& object, bool isUnloaded);

    // Both send NetSession::message.
    void SendCall(const NetComponent& from, const ObserverOptions& options);
    void SendCall(Connection to, bool reliable);
    void AddChange(NetComponent& owner, SyncBase& value);
    void SendChanges();

    void StartPlacedScenes();
    void Receive();
    // Reads everything that the host's client has sent. A bad message costs no other message.
    void ReadFromOwnClient(const uint8_t* packet, size_t size);
    void Send();
    void TakeForOwnClient(std::vector<uint8_t>& packet);
    // Despawned objects. They are destroyed once the host's client has heard of it.
    std::vector<Ref<Object>> TakeLeaving() { return std::exchange(_leaving, {}); }

private:
    enum class Phase : uint8_t { Connected, Entering, Joined };
    struct Client {
        Connection connection;
        Outbox outbox;
        Phase phase = Phase::Connected;
        std::set<std::string> scenes = {}; // scenes with placed objects that the client has loaded
        double since = 0;                  // when the guest connected, then when it joined; in real seconds
        bool hasSeat = false;              // the guest plays
        bool keepsSeat = false;            // the guest has done something
        std::vector<uint8_t> unread = {};  // messages of a guest that wait for their turn
        int badMessages = 0;
    };
    struct Change {
        Ref<NetComponent> owner;
        SyncBase* value;
    };

    bool MayChange(const Object& object, const char* change) const; // logs a refusal
    Client* Find(Connection connection);
    bool MayJoin(Connection connection) const;
    void Drop(Connection connection);

    // ---- What clients say (NetHostGuests.cpp)
    void Admit(Connection guest);
    bool HasRoom();
    bool MakeRoom(bool (*isInTheWay)(const std::unique_ptr<Client>& client));
    void HearGuests();
    void Hear(Connection guest);
    void End(Connection guest, const char* reason, Farewell farewell = Farewell::LineBroke);
    void ReadOne(Connection from, MessageReader& message);
    void Join(Client& client, MessageReader& message);
    void ReadScene(Client& client, MessageReader& message);

    // ---- What clients hear
    void Enter(uint32_t number, NetGroup group, const std::vector<Object*>& members, Connection owner);
    void SendEntered();
    void SendGroups(Client& client, const std::vector<uint32_t>& groups);
    bool Sees(const Client& client, uint32_t group) const;
    // Sends NetSession::message to one client, or to all clients that see a group. All clients see group 0.
    void Post(Client& client, bool reliable);
    void PostToAll(uint32_t group = 0);

    bool _isRunning = false;
    std::unique_ptr<Socket> _socket; // none without a port
    uint32_t _run = 0;               // changes when the server stops, so that code notices after a callback
    std::vector<std::unique_ptr<Client>> _clients;
    Inbox _inbox;
    std::vector<uint8_t> _fromOwnClient, _reading;

    std::vector<Change> _changes, _changesToSend;
    std::vector<uint32_t> _entered; // groups that clients haven't heard of yet
    int _entering = 0; // above 0 while start hooks run: other messages wait until the new objects are sent
    std::vector<Ref<Object>> _leaving;
    double _nextClock = 0;
};
