#include "platform/GameDataStatic.h"
#include "engine/data/MapValue.h"
#include <algorithm>
#include <limits>
#include <random>

FIELDS(MapHistoryStats, maxHeightMeters, checkpointSavesUsedThisRun)

static constexpr std::string_view StatsKey = "PlayerStats", MapHistoryKey = "MapHistoryByMapId",
                                  ItemsKey = "Items", InventoryKey = "ConsumableInventoryItems";

using Stats = std::map<std::string, int>;

static Static<Stats> PlayerStats([] {
    Stats stats;
    GameDataStatic::saveFileSettings->Read(StatsKey, stats);
    stats.try_emplace("stamina", 100);
    return stats;
});

static void Set(StatesType type, int64_t value) {
    using Limits = std::numeric_limits<int>;
    (*PlayerStats)[EnumName(type)] =
        static_cast<int>(std::clamp<int64_t>(value, Limits::min(), Limits::max()));
    GameDataStatic::saveFileSettings->Write(StatsKey, *PlayerStats);
}

int GameDataStatic::GetPlayerStates(StatesType type) {
    auto stat = PlayerStats->find(EnumName(type));
    return stat == PlayerStats->end() ? 0 : stat->second;
}

void GameDataStatic::AddPlayerStat(StatesType type, int amount) {
    Set(type, int64_t{GetPlayerStates(type)} + amount);
}

void GameDataStatic::ReducePlayerStat(StatesType type, int amount) {
    Set(type, std::max<int64_t>(int64_t{GetPlayerStates(type)} - amount, 0));
}

// ---- Characters

static std::string CharacterKey(int index) { return "CharacterUnlocked_" + std::to_string(index); }

bool GameDataStatic::GetCharacterUnlocked(int index) {
    auto stat = PlayerStats->find(CharacterKey(index));
    return stat == PlayerStats->end() ? index == 0 : stat->second == 1;
}

void GameDataStatic::SetCharacterUnlocked(int index, bool isUnlocked) {
    if (index < 0) return;
    (*PlayerStats)[CharacterKey(index)] = isUnlocked ? 1 : 0;
    saveFileSettings->Write(StatsKey, *PlayerStats);
}

// ---- Consumables

// Older versions stored a list that had the number of a kind once for each piece.
static Static<Stats> items([] {
    Stats counts;
    GameDataStatic::saveFileSettings->Read(ItemsKey, counts);
    std::vector<int> pieces;
    if (!counts.empty() || !GameDataStatic::saveFileSettings->Read(InventoryKey, pieces)) return counts;
    for (int itemId : pieces) counts[std::to_string(itemId)]++;
    GameDataStatic::saveFileSettings->Write(ItemsKey, counts);
    return counts;
});

int GameDataStatic::GetConsumableCount(int itemId) {
    auto item = items->find(std::to_string(itemId));
    return item == items->end() ? 0 : item->second;
}

static void SetConsumableCount(int itemId, int64_t count) {
    if (count > 0)
        (*items)[std::to_string(itemId)] =
            static_cast<int>(std::min<int64_t>(count, std::numeric_limits<int>::max()));
    else
        items->erase(std::to_string(itemId));
    GameDataStatic::saveFileSettings->Write(ItemsKey, *items);
}

void GameDataStatic::AddConsumable(int itemId, int amount) {
    if (amount > 0) SetConsumableCount(itemId, int64_t{GetConsumableCount(itemId)} + amount);
}

bool GameDataStatic::TryConsumeConsumable(int itemId, int amount) {
    if (amount <= 0) return true;
    int count = GetConsumableCount(itemId);
    if (count < amount) return false;
    SetConsumableCount(itemId, count - amount);
    return true;
}

// ---- Maps

using MapHistory = std::map<std::string, MapHistoryStats>;

static Static<MapHistory> mapHistoryById([] {
    MapHistory history;
    GameDataStatic::saveFileSettings->Read(MapHistoryKey, history);
    return history;
});

static MapHistoryStats HistoryOf(int mapId) {
    auto map = mapHistoryById->find(std::to_string(mapId));
    return map == mapHistoryById->end() ? MapHistoryStats() : map->second;
}

static void Remember(int mapId, const MapHistoryStats& stats) {
    if (mapId < 1) return;
    (*mapHistoryById)[std::to_string(mapId)] = stats;
    GameDataStatic::saveFileSettings->Write(MapHistoryKey, *mapHistoryById);
}

float GameDataStatic::GetMapHistoryMaxHeightMeters(int mapId) { return HistoryOf(mapId).maxHeightMeters; }

void GameDataStatic::RegisterMapHistoryMaxHeightMeters(int mapId, float heightMeters) {
    MapHistoryStats stats = HistoryOf(mapId);
    if (!(heightMeters > stats.maxHeightMeters)) return;
    stats.maxHeightMeters = heightMeters;
    Remember(mapId, stats);
}

int GameDataStatic::GetCheckpointSavesUsedThisRunForMap(int mapId) {
    return std::max(HistoryOf(mapId).checkpointSavesUsedThisRun, 0);
}

static void SetCheckpointSavesUsed(int mapId, int count) {
    MapHistoryStats stats = HistoryOf(mapId);
    stats.checkpointSavesUsedThisRun = count;
    Remember(mapId, stats);
}

void GameDataStatic::IncrementCheckpointSavesUsedForMap(int mapId) {
    SetCheckpointSavesUsed(mapId, GetCheckpointSavesUsedThisRunForMap(mapId) + 1);
}
void GameDataStatic::ResetCheckpointSavesUsedThisRunForMap(int mapId) { SetCheckpointSavesUsed(mapId, 0); }

// ---- The start

void GameDataStatic::Init() {
    if (!saveFileSettings->Has(StatsKey)) saveFileSettings->Write(StatsKey, *PlayerStats);
    if (!saveFileSettings->Has(MapHistoryKey)) saveFileSettings->Write(MapHistoryKey, *mapHistoryById);
}

std::string GameDataStatic::NewId() {
    std::random_device chance;
    std::string id(32, ' ');
    for (char& digit : id) digit = "0123456789abcdef"[chance() % 16];
    return id;
}
