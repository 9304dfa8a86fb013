#include "platform/GameDataStatic.h"
#include "engine/data/MapValue.h"
#include <algorithm>
#include <limits>
#include <random>

FIELDS(MapHistoryStats, maxHeightMeters, checkpointSavesUsedThisRun)

static constexpr std::string_view StatsKey = "PlayerStats", MapHistoryKey = "MapHistoryByMapId";

using Stats = std::map<std::string, int>;

static Static<Stats> PlayerStats([] {
    Stats stats;
    GameDataStatic::saveFileSettings->Read(StatsKey, stats);
    stats.try_emplace("stamina", 100);
    return stats;
});

static std::string NameOf(StatesType type) { return EnumName(static_cast<int64_t>(type), EnumNames(type)); }

static void Set(StatesType type, int64_t value) {
    using Limits = std::numeric_limits<int>;
    (*PlayerStats)[NameOf(type)] = static_cast<int>(std::clamp<int64_t>(value, Limits::min(), Limits::max()));
    GameDataStatic::saveFileSettings->Write(StatsKey, *PlayerStats);
}

int GameDataStatic::GetPlayerStates(StatesType type) {
    auto stat = PlayerStats->find(NameOf(type));
    return stat == PlayerStats->end() ? 0 : stat->second;
}

void GameDataStatic::AddPlayerStat(StatesType type, int amount) {
    Set(type, int64_t{GetPlayerStates(type)} + amount);
}

void GameDataStatic::ReducePlayerStat(StatesType type, int amount) {
    Set(type, std::max<int64_t>(int64_t{GetPlayerStates(type)} - amount, 0));
}

void GameDataStatic::RaisePlayerStat(StatesType type, int to) {
    if (GetPlayerStates(type) < to) Set(type, to);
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

std::string GameDataStatic::NewId() {
    std::random_device chance;
    std::string id(32, ' ');
    for (char& digit : id) digit = "0123456789abcdef"[chance() % 16];
    return id;
}
