#pragma once
#include "engine/core/World.h"

// The gold that a climber gets after a deadly fall: the higher the climb, the more gold. Call Clear after paying it
// out.
class FallDeathRewardSession {
public:
    static constexpr float MinHeightDeltaForReward = 10; // metres
    static constexpr int GoldPerMeter = 1, MaxBaseGold = 99999;

    static int ComputeBaseGold(float heightDeltaMeters);
    // Both are heights in metres: of the place where the player died, and of the start of the climb.
    static void CaptureDeath(float deathWorldY, float baselineWorldY);
    static void Clear();

    static inline Static<float> PendingHeightDelta{0.0f};
    static inline Static<int> PendingBaseGold{0};
    static bool PendingEligibleForSettlement() { return PendingBaseGold > 0; }
};
