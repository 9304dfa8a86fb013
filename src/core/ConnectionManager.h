#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/Network.h"
#include "engine/scene/Component.h"

struct CSteamID;

// Starts, joins and leaves sessions, and returns to the menu when a session ends by itself.
class ConnectionManager : public Component {
    COMPONENT(ConnectionManager, Component)
public:
    static inline Static<Ref<ConnectionManager>> Instance;

    // The port where players on this device meet. When it is taken by another game that hosts, the next ports are
    // tried. A host who finds none plays alone.
    int Port = 7770;
    static constexpr int MostHosts = 4;

    // A hash of the data that all peers of a session must have alike.
    static uint64_t DataVersion();

    void CreateOfflineLobby(); // host
    void JoinOfflineLobby();   // the session on this device
    void LeaveTransport();

    // The same for whoever knows of an online store's lobbies. There is no store, so the session is on this device, too.
    static constexpr bool IsUsingSteam = false;
    bool CreateOnlineLobby(int maxPlayers); // false when no session could begin
    bool JoinOnlineLobby(CSteamID lobby);

    static inline Static<Event<>> OnConnecting; // to a session that this peer hosts or joins
    // Raised in the next frame after a session ended by itself or couldn't begin.
    static inline Static<Event<>> OnConnectionLost;
    static inline Static<bool> NobodyHosts{false}; // so the last try to join found nobody

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    // Tries the ports that are left, one after another, until `start` returns true.
    bool StartAtAPort(bool (*start)(uint16_t port));
    bool TryNextHost();
    void TellOfSilence();
    bool LetsGuestsIn() const;
    void OnClientConnectionState(NetState state);
    void OnConnection(Connection connection, bool isHere);

    bool _clientConnectionExpected = false, _returnToMenuRequested = false;
    bool _isKnocking = false;      // a host was asked and hasn't let this guest in yet
    bool _isForOnePlayer = false;  // the hosted world
    bool _keepsFriendsOut = false; // all ports are taken, and the host hasn't read that yet
    int _portsTried = 0;
    double _silenceToTell = 0; // seconds
};
