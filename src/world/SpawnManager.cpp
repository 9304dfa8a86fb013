#include "world/SpawnManager.h"

FIELDS(SpawnManager, _playerSpawnPoint, _boatSpawnPoint)

void SpawnManager::OnCreate() {
    PlayerSpawnPos = _playerSpawnPoint ? _playerSpawnPoint->Position() : Vec3();
    PlayerSpawnRot = _playerSpawnPoint ? _playerSpawnPoint->Euler().y : 0;
    BoatSpawnPos = _boatSpawnPoint ? _boatSpawnPoint->Position() : Vec3();
    BoatSpawnRot = _boatSpawnPoint ? _boatSpawnPoint->Rotation() : Quat();
}
