#pragma once
#include "engine/core/World.h"
#include "engine/math/Random.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class Template;

// What everybody reads about the game: its tuning values, the templates that code needs by name, and the numbers that
// baits, attachments, creatures and items have in messages and saves. Stands first in the scene "Game", so that it is
// there before anything asks.
//     GameInfo::Instance->LevelLayer
class GameInfo : public Component {
    COMPONENT(GameInfo, Component)
public:
    static inline Static<Ref<GameInfo>> Instance;

    // ---- Templates
    Template* PlayerTemplate = nullptr;
    Template* ClientTemplate = nullptr; // one for each connection
    Template* ServerTemplate = nullptr;

    // ---- Layers
    LayerMask LevelLayer; // the ground and what stands on it

    // ---- While the game runs
    static inline Static<float> TickMulti{0.0f};           // physics steps per network tick
    static inline Static<float> FixedTimeMultiplier{0.0f}; // physics steps per second
    static inline Static<int> Seed{0};                     // of the world
    static inline Static<::Random> Random;                 // for whatever need not be repeatable

    static void GenerateSeed();

protected:
    void OnCreate() override;
};
