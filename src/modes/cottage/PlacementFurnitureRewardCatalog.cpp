#include "modes/cottage/PlacementFurnitureRewardCatalog.h"
#include "modes/cottage/PlacementCatalog.h"

FIELDS(PlacementFurnitureRewardEntry, FurnitureId, Weight, Amount)
FIELDS(PlacementFurnitureRewardPool, PoolId, Entries)
FIELDS(PlacementFurnitureRewardCatalog, _firstPlacementSceneReward, _pools)

const PlacementFurnitureRewardCatalog& PlacementFurnitureRewardCatalog::Get() {
    static const PlacementFurnitureRewardCatalog empty;
    auto* catalog =
        Assets::Load<PlacementFurnitureRewardCatalog>("PlacementSystem/PlacementFurnitureRewardCatalog");
    return catalog ? *catalog : empty;
}

const PlacementFurnitureRewardPool* PlacementFurnitureRewardCatalog::FindPool(std::string_view poolId) const {
    for (const PlacementFurnitureRewardPool& pool : _pools)
        if (PlacementCatalog::IsSameId(pool.PoolId, poolId)) return &pool;
    return nullptr;
}
