#include "platform/GameDataStatic.h"
#include "engine/data/MapValue.h"
#include <algorithm>
#include <limits>
#include <random>

static constexpr std::string_view StatsKey = "PlayerStats";

using Stats = std::map<std::string, int>;

static Static<Stats> PlayerStats([] {
    Stats stats;
    GameDataStatic::saveFileSettings->Read(StatsKey, stats);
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

std::string GameDataStatic::NewId() {
    std::random_device chance;
    std::string id(32, ' ');
    for (char& digit : id) digit = "0123456789abcdef"[chance() % 16];
    return id;
}
