#include "modes/cottage/PlacementFurnitureRewardService.h"
#include "GameFramework/Chance.h"
#include "engine/core/Log.h"
#include "modes/cottage/PlacementCatalog.h"
#include "modes/cottage/PlacementFurnitureRewardCatalog.h"
#include "modes/cottage/PlacementFurnitureStorage.h"

using Result = PlacementFurnitureRewardResult;

static Result MakeResult(const PlacementFurnitureRewardEntry& entry) {
    return {PlacementCatalog::Get().Find(entry.FurnitureId), std::max(entry.Amount, 1)};
}

static float WeightOf(const PlacementFurnitureRewardEntry& entry, bool includeOwned) {
    bool isEligible = MakeResult(entry) &&
                      (includeOwned || PlacementFurnitureStorage::GetOwnedCount(entry.FurnitureId) == 0);
    return isEligible ? std::max(entry.Weight, 0.0f) : 0;
}

static float WeightOf(const PlacementFurnitureRewardPool& pool, bool includeOwned) {
    float total = 0;
    for (const PlacementFurnitureRewardEntry& entry : pool.Entries) total += WeightOf(entry, includeOwned);
    return total;
}

static Result Roll(std::string_view poolId, bool includeOwned) {
    const PlacementFurnitureRewardPool* pool = PlacementFurnitureRewardCatalog::Get().FindPool(poolId);
    if (!pool) {
        LogWarning("Placement reward pool '{}' is missing or empty.", poolId);
        return {};
    }
    float place = WeightOf(*pool, includeOwned) * Chance->Float01();
    Result last;
    for (const PlacementFurnitureRewardEntry& entry : pool->Entries) {
        float weight = WeightOf(entry, includeOwned);
        if (weight <= 0) continue;
        last = MakeResult(entry);
        if ((place -= weight) <= 0) break;
    }
    return last;
}

static Result Announce(const Result& result) {
    PlacementFurnitureRewardService::FurnitureRewardGranted(result);
    return result;
}

bool PlacementFurnitureRewardService::CanGrantRandom(std::string_view poolId) {
    const PlacementFurnitureRewardPool* pool = PlacementFurnitureRewardCatalog::Get().FindPool(poolId);
    return pool && WeightOf(*pool, false) > 0;
}

Result PlacementFurnitureRewardService::GrantRandom(std::string_view poolId) {
    Result result = Roll(poolId, false);
    if (!result) return {};
    PlacementFurnitureStorage::AddFurniture(result.Furniture->Id, result.Amount);
    return Announce(result);
}

Result PlacementFurnitureRewardService::TryGrantBossReward(const std::string& rewardKey,
                                                           std::string_view poolId) {
    if (PlacementFurnitureStorage::HasClaimedReward(rewardKey)) return {};
    Result result = Roll(poolId, true);
    result.Amount = 1;
    result.IsBossReward = true;
    if (!result || !PlacementFurnitureStorage::TryGrantRewardOnce(rewardKey, result.Furniture->Id, 1))
        return {};
    return Announce(result);
}

Result PlacementFurnitureRewardService::TryGrantFirstPlacementSceneRewardOnce(const std::string& rewardKey) {
    if (PlacementFurnitureStorage::HasClaimedReward(rewardKey)) return {};
    Result result = MakeResult(PlacementFurnitureRewardCatalog::Get().FirstPlacementSceneReward());
    if (!result) {
        LogWarning("The fixed reward for first entering PlacementScene is missing or invalid.");
        return {};
    }
    if (!PlacementFurnitureStorage::TryGrantRewardOnce(rewardKey, result.Furniture->Id, result.Amount))
        return {};
    return Announce(result);
}
