#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

namespace GameFramework {

// Starts what lives as long as the game, once.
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
