#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/data/Record.h"
#include "engine/math/Quat.h"

class Object;

// A piece that stands in the cottage.
struct PlacedFurnitureRecord {
    RECORD(PlacedFurnitureRecord)
    std::string InstanceId; // names this single piece as long as it stands
    std::string FurnitureId;
    Vec3 Position;
    Quat Rotation;
    Vec3 Scale = Vec3::One;
};

// The player's furniture, the places where it stands, and the gifts that were given. Each change is stored at once.
class PlacementFurnitureStorage {
public:
    static int GetOwnedCount(std::string_view furnitureId); // in the warehouse and in the cottage
    static int GetPlacedCount(std::string_view furnitureId);
    static int GetAvailableCount(std::string_view furnitureId); // in the warehouse
    static void AddFurniture(const std::string& furnitureId, int amount);

    // False if the gift with this key was given before.
    static bool TryGrantRewardOnce(const std::string& rewardKey, const std::string& furnitureId, int amount);
    static bool HasClaimedReward(std::string_view rewardKey);

    // ---- What stands in the cottage
    static const std::vector<PlacedFurnitureRecord>& GetPlacedFurniture();
    // False if the player has no more pieces of that kind in the warehouse. A piece that is already registered only
    // gets its new place.
    static bool RegisterPlaced(const std::string& instanceId, const std::string& furnitureId,
                               const Object& piece);
    static bool UpdatePlaced(std::string_view instanceId, const Object& piece);
    static bool RemovePlaced(std::string_view instanceId);

    static inline Static<Event<>> Changed; // called after a change was stored
};
