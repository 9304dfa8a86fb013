#include "world/IslandManager.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "core/Server.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "player/Player.h"
#include "world/SpawnManager.h"

FIELDS(IslandInfo, _spawnPosition, _warning, _mainQuestNpcPosition)
FIELDS(IslandManager, _nearPlayerRange, _islandInfos)

static constexpr uint8_t NoIsland = 255, FirstDeveloperIsland = 5;

void IslandInfo::Toggle(bool to) {
    if (_spawnPosition) _spawnPosition->SetActive(to);
    if (_warning) _warning->SetActive(!to);
}

std::string IslandManager::GetIslandSceneName(uint8_t islandId) {
    return islandId >= FirstDeveloperIsland ? "DevIsland" : "Island" + std::to_string(islandId + 1);
}

bool IslandManager::IsIslandSceneName(std::string_view name) {
    return name.starts_with("Island") || name == "DevIsland";
}

float IslandManager::NearPlayerRange() { return _instance->_nearPlayerRange; }
const IslandInfo& IslandManager::GetIslandInfo(int index) { return _instance->_islandInfos[index]; }

void IslandManager::OnCreate() {
    _instance = this;
    TotalIslands =
        static_cast<int>(std::count_if(Scenes::All().begin(), Scenes::All().end(), IsIslandSceneName));
}

void IslandManager::OnIslandChange(uint8_t index) {
    if (!_instance) return;
    auto& infos = _instance->_islandInfos;
    for (size_t i = 0; i < infos.size(); i++) infos[i].Toggle(index != i);
}

void IslandManager::LoadIsland(uint8_t islandId) {
    if (!_instance) return;
    _instance->_requested = islandId;
    if (!IsLoading && _instance->IsRunning()) _instance->Work();
}

// The routine ends when the object is deactivated, as a visit to another mode does; what was asked for is kept.
void IslandManager::OnEnable() {
    if (_requested >= 0) Work();
}
void IslandManager::OnDisable() { IsLoading = false; }

Routine IslandManager::Work() {
    IsLoading = true;
    while (_requested >= 0) {
        auto island = static_cast<uint8_t>(_requested);
        _requested = -1;
        for (Scene* scene : Scenes::Loaded())
            if (IsIslandSceneName(scene->Name())) Scenes::Unload(scene);
        co_await NextFrame{};
        if (island != NoIsland) {
            SceneWorkRef work = Scenes::Load(GetIslandSceneName(island));
            co_await Until([work] { return work->done; });
        }
        if (_requested < 0) IsLoading = false;
        if (OnlineIslandManager::TeleportPlayers) MoveEveryone();
    }
}

void IslandManager::MoveEveryone() {
    if (Server::Instance && Network::IsServer())
        for (const Ref<Player>& player : *PlayerManager::AlivePlayers)
            Server::Instance->TeleportPlayer(player, SpawnManager::PlayerSpawnPos,
                                             SpawnManager::PlayerSpawnRot);
    OnlineIslandManager::ToggleTeleportPlayers(false);
}
