#include "world/IslandManager.h"
#include "boat/BoatManager.h"
#include "core/GameRules.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "core/Server.h"
#include "effects/DecalManager.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerDying.h"
#include "world/IslandCheck.h"
#include "world/IslandGround.h"
#include "world/SpawnManager.h"

FIELDS(IslandInfo, _spawnPosition, _warning, _mainQuestNpcPosition)
FIELDS(IslandManager, _nearPlayerRange, _islandInfos)

static constexpr uint8_t FirstDeveloperIsland = 5;

void IslandInfo::Toggle(bool to) {
    if (_spawnPosition) _spawnPosition->SetActive(to);
    if (_warning) _warning->SetActive(!to);
}

std::string IslandManager::GetIslandSceneName(uint8_t islandId) {
    if (!GameRules::Current->IsStory()) return std::string(GameRules::Current->Scene);
    return islandId >= FirstDeveloperIsland ? "DevIsland" : "Island" + std::to_string(islandId + 1);
}

bool IslandManager::IsIslandSceneName(std::string_view name) {
    return name.starts_with("Island") || name == "DevIsland";
}

float IslandManager::NearPlayerRange() { return _instance->_nearPlayerRange; }
const IslandInfo& IslandManager::GetIslandInfo(int index) { return _instance->_islandInfos[index]; }

int IslandManager::NearestIsland(Vec3 place) {
    auto distance = [place](const IslandInfo& info) { return Distance(info.IslandPosition(), place); };
    const auto& infos = _instance->_islandInfos;
    return static_cast<int>(std::ranges::min_element(infos, {}, distance) - infos.begin());
}

void IslandManager::OnCreate() {
    _instance = this;
    TotalIslands =
        static_cast<int>(std::count_if(Scenes::All().begin(), Scenes::All().end(), IsIslandSceneName));
}

void IslandManager::OnStart() { IslandCheck::CheckZones(); }

void IslandManager::OnIslandChange(uint8_t index) {
    if (!_instance) return;
    auto& infos = _instance->_islandInfos;
    for (size_t i = 0; i < infos.size(); i++) infos[i].Toggle(index != i);
}

void IslandManager::LoadIsland(uint8_t islandId) {
    if (!_instance) return;
    _instance->_wanted = islandId;
    if (!IsLoading && _instance->IsRunning()) _instance->Work();
}

// The routine stops when this object is deactivated, as it is during a visit to another mode. Here it continues.
void IslandManager::OnEnable() {
    if (_wanted != _present || _loading) Work();
}
void IslandManager::OnDisable() { IsLoading = false; }

Routine IslandManager::Work() {
    IsLoading = true;
    while (true) {
        if (_loading) co_await Until([this] { return _loading->done && !IslandGround::IsBuilding; });
        _loading = nullptr;
        if (_present == _wanted) break;
        if (_present != NoIsland) {
            Scenes::Unload(Scenes::Find(_scene));
            _present = NoIsland;
            co_await NextFrame{}; // the old island must be gone before the next one is loaded
            ItemManager::OnIslandUnloaded();
            DecalManager::ClearDecals();
        } else {
            _present = _wanted;
            _scene = GetIslandSceneName(_present);
            _loading = Scenes::Load(_scene);
        }
    }
    IsLoading = false;
    ItemManager::OnIslandLoaded();
    if (_present < _islandInfos.size() && GameRules::Current->IsStory())
        IslandCheck::CheckPresent(_present, _islandInfos[_present]);
    if (OnlineIslandManager::TeleportPlayers) MoveEveryone();
}

void IslandManager::MoveEveryone() {
    BoatManager::TryMoveBoat(SpawnManager::BoatSpawnPos, SpawnManager::BoatSpawnRot);
    if (Server::Instance && Network::IsServer())
        for (const Ref<Player>& player : *PlayerManager::Players) {
            Vec3 place = SpawnManager::PlaceOf(*player);
            player->Dying()->ServerTravel(place);
            Server::Instance->TeleportPlayer(player, place, SpawnManager::PlayerSpawnRot);
        }
    OnlineIslandManager::TimeWhenSwappingIsland =
        Time::Now(); // the players are still on their way from the old island
    // Otherwise the players have already set off again, and this island is only on their way.
    if (_present == OnlineIslandManager::CurIsland()) OnlineIslandManager::ToggleTeleportPlayers(false);
}
