#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/Network.h"
#include "engine/scene/Component.h"

// Begins, joins and leaves sessions, and goes back to the menu when one ends by itself.
class ConnectionManager : public Component {
    COMPONENT(ConnectionManager, Component)
public:
    static inline Static<Ref<ConnectionManager>> Instance;

    // Where the players of this device meet. Further games that host use the next ports.
    int Port = 7770;
    static constexpr int MostHosts = 4;

    void CreateOfflineLobby(); // host
    void JoinOfflineLobby();   // the session on this device
    void LeaveTransport();

    static inline Static<Event<>> OnConnecting; // to a session, one's own or another's
    // The session has ended without being asked to, or couldn't begin; in the frame after.
    static inline Static<Event<>> OnConnectionLost;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    // At the first port for which `start` returns true.
    bool StartAtAPort(bool (*start)(uint16_t port));
    void OnClientConnectionState(NetState state);
    void OnConnection(Connection connection, bool isHere);

    bool _clientConnectionExpected = false, _returnToMenuRequested = false;
};
