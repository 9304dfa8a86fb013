#include "world/SpawnManager.h"
#include "boat/BoatManager.h"
#include "core/GameInfo.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "player/Player.h"

FIELDS(SpawnManager, _playerSpawnPoint, _boatSpawnPoint, _boatTemplate)

static constexpr float StepBack = 0.9f, LeastFall = 2; // metres
static constexpr uint32_t FirstGuest = 2, Guests = 3;  // that find a place of their own

void SpawnManager::OnCreate() {
    PlayerSpawnPos = _playerSpawnPoint ? _playerSpawnPoint->Position() : Vec3();
    PlayerSpawnRot = _playerSpawnPoint ? _playerSpawnPoint->Euler().y : 0;
    BoatSpawnPos = _boatSpawnPoint ? _boatSpawnPoint->Position() : Vec3();
    BoatSpawnRot = _boatSpawnPoint ? _boatSpawnPoint->Rotation() : Quat();
}

// The boat of a session waits at its first island.
void SpawnManager::OnStart() { BoatManager::TrySpawnBoat(_boatTemplate, BoatSpawnPos, BoatSpawnRot); }

Vec3 SpawnManager::PlaceOf(const Player& player) {
    Vec3 place = PlayerSpawnPos, step = Quat::Euler(0, PlayerSpawnRot, 0).Forward() * -StepBack;
    uint32_t before = player.Owner().IsHost() ? 0 : (player.Owner().id - FirstGuest) % Guests + 1;
    for (; before > 0; before--) {
        if (!Physics::Raycast(place + step, -Vec3::Up, LeastFall, GameInfo::Instance->LevelLayer)) break;
        place += step;
    }
    return place;
}
