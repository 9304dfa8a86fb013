#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

namespace GameFramework {

// Loads the player's data when the game starts, and counts how often the game was played. Its object comes after the
// platform's services in the scene, so the services exist before the data is loaded. They read the data in OnStart.
class GameManager : public Component {
    COMPONENT(GameManager, Component)
public:
    static inline Static<Ref<GameManager>> Instance;

    int PlayedCount() const { return _playedCount; } // not used yet
    void StartGame();                                // adds one to the count

protected:
    void OnCreate() override;

private:
    int _playedCount = 0;
};

} // namespace GameFramework
