#pragma once
#include "engine/core/World.h"

// The gold that a climber gets after a deadly fall, for the height that was reached. Whoever pays it out clears the session.
class FallDeathRewardSession {
public:
    static constexpr float MinHeightDeltaForReward = 10; // metres
    static constexpr int GoldPerMeter = 1, MaxBaseGold = 99999;

    static int ComputeBaseGold(float heightDeltaMeters);
    // The heights of the death and of the start of the climb.
    static void CaptureDeath(float deathWorldY, float baselineWorldY);
    static void Clear();

    static inline Static<float> PendingHeightDelta{0.0f};
    static inline Static<int> PendingBaseGold{0};
    static bool PendingEligibleForSettlement() { return PendingBaseGold > 0; }
};
