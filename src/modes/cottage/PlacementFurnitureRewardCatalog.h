#pragma once
#include "engine/data/Asset.h"

struct PlacementFurnitureRewardEntry {
    RECORD(PlacementFurnitureRewardEntry)
    std::string FurnitureId;
    float Weight = 1; // against the others of its pool
    int Amount = 1;
};

struct PlacementFurnitureRewardPool {
    RECORD(PlacementFurnitureRewardPool)
    std::string PoolId = "default";
    std::vector<PlacementFurnitureRewardEntry> Entries;
};

// What can be won for the cottage.
class PlacementFurnitureRewardCatalog : public Asset {
    RECORD_ASSET(PlacementFurnitureRewardCatalog, ".rewards.json")
public:
    static const PlacementFurnitureRewardCatalog& Get();

    // For whoever comes in for the first time.
    const PlacementFurnitureRewardEntry& FirstPlacementSceneReward() const {
        return _firstPlacementSceneReward;
    }
    const PlacementFurnitureRewardPool* FindPool(std::string_view poolId) const;

private:
    PlacementFurnitureRewardEntry _firstPlacementSceneReward;
    std::vector<PlacementFurnitureRewardPool> _pools;
};
