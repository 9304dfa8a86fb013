#pragma once
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include <map>

// Each connection has one Client, on every peer. The host's own Client creates the hub (Server). Each Client asks for
// its player as soon as there is an island to stand on. Players are children of their Client.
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
