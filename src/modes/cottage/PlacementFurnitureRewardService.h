#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include <string>

struct PlacementDefinition;

// Furniture that the player has won. Furniture is none if the player has won nothing.
struct PlacementFurnitureRewardResult {
    const PlacementDefinition* Furniture = nullptr;
    int Amount = 0;
    bool IsBossReward = false;

    explicit operator bool() const { return Furniture; }
};

// Gives furniture to the player. It is stored in the warehouse before FurnitureRewardGranted is called.
class PlacementFurnitureRewardService {
public:
    // These choose only among the kinds that the player doesn't have yet.
    static bool CanGrantRandom(std::string_view poolId);
    static PlacementFurnitureRewardResult GrantRandom(std::string_view poolId);

    // These give a reward only once for each key. A boss can also leave a kind that the player already has.
    static PlacementFurnitureRewardResult TryGrantBossReward(const std::string& rewardKey,
                                                             std::string_view poolId);
    static PlacementFurnitureRewardResult TryGrantFirstPlacementSceneRewardOnce(const std::string& rewardKey);

    static inline Static<Event<const PlacementFurnitureRewardResult&>> FurnitureRewardGranted;
};
