#include "platform/FallDeathRewardSession.h"
#include <algorithm>
#include <cmath>

int FallDeathRewardSession::ComputeBaseGold(float heightDeltaMeters) {
    if (!std::isfinite(heightDeltaMeters) || heightDeltaMeters < MinHeightDeltaForReward) return 0;
    auto most = static_cast<float>(MaxBaseGold / GoldPerMeter);
    return static_cast<int>(std::min(heightDeltaMeters, most)) * GoldPerMeter;
}

void FallDeathRewardSession::CaptureDeath(float deathWorldY, float baselineWorldY) {
    PendingHeightDelta = std::max(deathWorldY - baselineWorldY, 0.0f);
    PendingBaseGold = ComputeBaseGold(PendingHeightDelta);
}

void FallDeathRewardSession::Clear() {
    PendingHeightDelta = 0;
    PendingBaseGold = 0;
}
