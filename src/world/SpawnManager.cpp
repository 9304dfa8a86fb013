#include "world/SpawnManager.h"
#include "boat/BoatManager.h"
#include "engine/scene/Template.h"

FIELDS(SpawnManager, _playerSpawnPoint, _boatSpawnPoint, _boatTemplate)

void SpawnManager::OnCreate() {
    PlayerSpawnPos = _playerSpawnPoint ? _playerSpawnPoint->Position() : Vec3();
    PlayerSpawnRot = _playerSpawnPoint ? _playerSpawnPoint->Euler().y : 0;
    BoatSpawnPos = _boatSpawnPoint ? _boatSpawnPoint->Position() : Vec3();
    BoatSpawnRot = _boatSpawnPoint ? _boatSpawnPoint->Rotation() : Quat();
}

// The boat of a session waits at its first island.
void SpawnManager::OnStart() { BoatManager::TrySpawnBoat(_boatTemplate, BoatSpawnPos, BoatSpawnRot); }
