#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/Connection.h"
#include "engine/net/NetComponent.h"

struct ServerSaveObject;

// The end of the story. When the last boss is gone, whoever has the keys of the boat there may sail everybody home, once in
// each world. Stands in the scene "Game".
class EndGameManager : public NetComponent {
    COMPONENT(EndGameManager, NetComponent)
public:
    static bool IsReady() { return Instance && Instance->IsClient(); } // knows the world
    static bool HasFinishedGame() { return Instance && Instance->_hasFinishedGame; }
    static bool CanFinishGame();
    static void FinishGameInput(); // by this peer's player
    // What a client asks of the host.
    static void SendFinishGame();
    static void ServerFinishGame(); // wherever the players are
    // To the first island, the dead too: nobody watches the ending as a corpse or from under water. Host only.
    static void BringEverybodyHome();

    static inline Static<Event<float>> OnFinishGame; // on every peer, with the world's age in seconds

protected:
    void OnCreate() override;
    void OnServerStart() override;

private:
    void WriteWorld(ServerSaveObject& world);
    void Finish(float playtime) { OnFinishGame(playtime); }

    static inline Static<Ref<EndGameManager>> Instance;
    Sync<bool> _hasFinishedGame{this, 0};
    ObserverCall<float> ObserverFinish{this, 0, &EndGameManager::Finish};
};
