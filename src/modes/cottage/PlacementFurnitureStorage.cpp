#include "modes/cottage/PlacementFurnitureStorage.h"
#include "engine/math/Math.h"
#include "engine/scene/Object.h"
#include "modes/cottage/PlacementCatalog.h"
#include "platform/GameDataStatic.h"

namespace {
struct OwnedFurnitureRecord {
    RECORD(OwnedFurnitureRecord)
    std::string FurnitureId;
    int Amount = 0;
};

struct PlacementFurnitureSaveData {
    RECORD(PlacementFurnitureSaveData)
    int Version = 1;
    std::vector<OwnedFurnitureRecord> Owned;
    std::vector<PlacedFurnitureRecord> Placed;
    std::vector<std::string> ClaimedRewardKeys;
};
} // namespace

FIELDS(PlacedFurnitureRecord, InstanceId, FurnitureId, Position, Rotation, Scale)
FIELDS(OwnedFurnitureRecord, FurnitureId, Amount)
FIELDS(PlacementFurnitureSaveData, Version, Owned, Placed, ClaimedRewardKeys)

static constexpr std::string_view SaveKey = "PlacementFurnitureData_v1";

static Static<PlacementFurnitureSaveData> data{[] {
    PlacementFurnitureSaveData saved;
    GameDataStatic::saveFileSettings->Read(SaveKey, saved);
    return saved;
}};

static void Save() {
    GameDataStatic::saveFileSettings->Write(SaveKey, *data);
    PlacementFurnitureStorage::Changed();
}

static bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\n") == text.npos; }

// ---- In the warehouse

static OwnedFurnitureRecord* FindOwned(std::string_view furnitureId) {
    for (OwnedFurnitureRecord& owned : data->Owned)
        if (PlacementCatalog::IsSameId(owned.FurnitureId, furnitureId)) return &owned;
    return nullptr;
}

int PlacementFurnitureStorage::GetOwnedCount(std::string_view furnitureId) {
    const OwnedFurnitureRecord* owned = FindOwned(furnitureId);
    return owned ? std::max(owned->Amount, 0) : 0;
}

int PlacementFurnitureStorage::GetPlacedCount(std::string_view furnitureId) {
    return static_cast<int>(std::count_if(data->Placed.begin(), data->Placed.end(), [&](const auto& placed) {
        return PlacementCatalog::IsSameId(placed.FurnitureId, furnitureId);
    }));
}

int PlacementFurnitureStorage::GetAvailableCount(std::string_view furnitureId) {
    return std::max(GetOwnedCount(furnitureId) - GetPlacedCount(furnitureId), 0);
}

static void Add(const std::string& furnitureId, int amount) {
    OwnedFurnitureRecord* owned = FindOwned(furnitureId);
    if (!owned) owned = &data->Owned.emplace_back(OwnedFurnitureRecord{furnitureId});
    owned->Amount = ToInt(static_cast<double>(std::max(owned->Amount, 0)) + amount);
}

void PlacementFurnitureStorage::AddFurniture(const std::string& furnitureId, int amount) {
    if (amount <= 0 || IsBlank(furnitureId)) return;
    Add(furnitureId, amount);
    Save();
}

bool PlacementFurnitureStorage::HasClaimedReward(std::string_view rewardKey) {
    const auto& keys = data->ClaimedRewardKeys;
    return std::find(keys.begin(), keys.end(), rewardKey) != keys.end();
}

bool PlacementFurnitureStorage::TryGrantRewardOnce(const std::string& rewardKey,
                                                   const std::string& furnitureId, int amount) {
    if (IsBlank(rewardKey) || IsBlank(furnitureId) || amount <= 0 || HasClaimedReward(rewardKey))
        return false;
    Add(furnitureId, amount);
    data->ClaimedRewardKeys.push_back(rewardKey);
    Save();
    return true;
}

// ---- In the cottage

const std::vector<PlacedFurnitureRecord>& PlacementFurnitureStorage::GetPlacedFurniture() {
    return data->Placed;
}

bool PlacementFurnitureStorage::UpdatePlaced(std::string_view instanceId, const Object& piece) {
    for (PlacedFurnitureRecord& placed : data->Placed) {
        if (placed.InstanceId != instanceId) continue;
        placed.Position = piece.Position();
        placed.Rotation = piece.Rotation();
        placed.Scale = piece.LocalScale();
        Save();
        return true;
    }
    return false;
}

bool PlacementFurnitureStorage::RegisterPlaced(const std::string& instanceId, const std::string& furnitureId,
                                               const Object& piece) {
    if (IsBlank(instanceId) || IsBlank(furnitureId)) return false;
    if (UpdatePlaced(instanceId, piece)) return true;
    if (GetAvailableCount(furnitureId) <= 0) return false;
    data->Placed.push_back({instanceId, furnitureId});
    return UpdatePlaced(instanceId, piece);
}

bool PlacementFurnitureStorage::RemovePlaced(std::string_view instanceId) {
    if (!std::erase_if(data->Placed, [&](const auto& placed) { return placed.InstanceId == instanceId; }))
        return false;
    Save();
    return true;
}
