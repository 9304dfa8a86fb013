#pragma once
#include "engine/core/World.h"
#include "platform/GameDataStatic.h"

// The map that the player has chosen, and whether the second map can be chosen.
class MapSelectProgress {
public:
    static constexpr float UnlockSecondMapMinHeightMeters = 100;

    static inline Static<int> PendingPlayMapId{1};
    static bool IsSecondMapUnlocked() {
        return GameDataStatic::GetMapHistoryMaxHeightMeters(1) >= UnlockSecondMapMinHeightMeters;
    }
};

// The level that is being played.
class GameSessionContext {
public:
    static inline Static<int> ActiveLevelId{1};
    static void ApplyPendingPlayMapAsActiveLevel() { ActiveLevelId = *MapSelectProgress::PendingPlayMapId; }
};
