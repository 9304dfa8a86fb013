#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

namespace GameFramework {

// Counts how often the game was played, reads the player's data and tells that the game has started. Its object stands
// below the services in the scene, so that they are there by then; they ask for the data only when they start.
class GameManager : public Component {
    COMPONENT(GameManager, Component)
public:
    static inline Static<Ref<GameManager>> Instance;

    int PlayedCount() const { return _playedCount; }
    void StartGame(); // counts one more

protected:
    void OnCreate() override;

private:
    int _playedCount = 0;
};

} // namespace GameFramework
