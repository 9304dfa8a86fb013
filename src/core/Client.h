#pragma once
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include <map>

// One for each connection, on every peer. The host's own creates the hub; each asks for its player once there is an
// island to stand on. Players live under it.
class Client : public NetComponent {
    COMPONENT(Client, NetComponent)
public:
    static inline Static<std::map<uint32_t, Ref<Client>>> Clients; // by connection
    static inline Static<Ref<Client>> LocalClient;

protected:
    void OnServerStart() override;
    void OnServerStop() override;
    void OnClientStart() override;
    void OnClientStop() override;

private:
    void InitializeServer();
    Routine SendSpawnPlayer();
};
