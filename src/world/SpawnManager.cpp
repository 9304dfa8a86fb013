#include "world/SpawnManager.h"
#include "boat/BoatManager.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "player/Player.h"
#include <algorithm>

FIELDS(SpawnManager, _playerSpawnPoint, _boatSpawnPoint, _boatTemplate)

static constexpr float StepBack = 0.9f, GroundBelow = 2; // metres

void SpawnManager::OnCreate() {
    PlayerSpawnPos = _playerSpawnPoint ? _playerSpawnPoint->Position() : Vec3();
    PlayerSpawnRot = _playerSpawnPoint ? _playerSpawnPoint->Euler().y : 0;
    BoatSpawnPos = _boatSpawnPoint ? _boatSpawnPoint->Position() : Vec3();
    BoatSpawnRot = _boatSpawnPoint ? _boatSpawnPoint->Rotation() : Quat();
}

// The boat of a session waits at its first island.
void SpawnManager::OnStart() { BoatManager::TrySpawnBoat(_boatTemplate, BoatSpawnPos, BoatSpawnRot); }

Vec3 SpawnManager::PlaceOf(const Player& player) {
    auto isBefore = [&](const Ref<Player>& other) { return other->NetId() < player.NetId(); };
    Vec3 place = PlayerSpawnPos, step = Quat::Euler(0, PlayerSpawnRot, 0).Forward() * -StepBack;
    for (auto before = std::ranges::count_if(*PlayerManager::Players, isBefore); before > 0; before--) {
        if (!Physics::Raycast(place + step, -Vec3::Up, GroundBelow, GameInfo::Instance->LevelLayer)) break;
        place += step;
    }
    return place;
}
