#pragma once
#include "engine/data/Asset.h"

struct PlacementFurnitureRewardEntry {
    RECORD(PlacementFurnitureRewardEntry)
    std::string FurnitureId;
    float Weight = 1; // chance, relative to the others in the pool
    int Amount = 1;
};

struct PlacementFurnitureRewardPool {
    RECORD(PlacementFurnitureRewardPool)
    std::string PoolId = "default";
    std::vector<PlacementFurnitureRewardEntry> Entries;
};

// The furniture that players can win.
class PlacementFurnitureRewardCatalog : public Asset {
    RECORD_ASSET(PlacementFurnitureRewardCatalog, ".rewards.json")
public:
    static const PlacementFurnitureRewardCatalog& Get();

    // The gift for a player's first visit to the cottage.
    const PlacementFurnitureRewardEntry& FirstPlacementSceneReward() const {
        return _firstPlacementSceneReward;
    }
    const PlacementFurnitureRewardPool* FindPool(std::string_view poolId) const;

private:
    PlacementFurnitureRewardEntry _firstPlacementSceneReward;
    std::vector<PlacementFurnitureRewardPool> _pools;
};
