#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include <string>

struct PlacementDefinition;

// Furniture that the player has won; none when nothing came of it.
struct PlacementFurnitureRewardResult {
    const PlacementDefinition* Furniture = nullptr;
    int Amount = 0;
    bool IsBossReward = false;

    explicit operator bool() const { return Furniture; }
};

// Gives furniture to the player: it is in the warehouse, and stored, before anybody hears of it.
class PlacementFurnitureRewardService {
public:
    // One of the kinds that the player doesn't have yet.
    static bool CanGrantRandom(std::string_view poolId);
    static PlacementFurnitureRewardResult GrantRandom(std::string_view poolId);

    // Each key only once. A boss may leave a kind that the player has already.
    static PlacementFurnitureRewardResult TryGrantBossReward(const std::string& rewardKey,
                                                             std::string_view poolId);
    static PlacementFurnitureRewardResult TryGrantFirstPlacementSceneRewardOnce(const std::string& rewardKey);

    static inline Static<Event<const PlacementFurnitureRewardResult&>> FurnitureRewardGranted;
};
