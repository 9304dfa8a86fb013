#include "world/SpawnUtils.h"
#include "GameFramework/Chance.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "world/FirmGround.h"

Vec3 SpawnUtils::GetRandomSpawnPoint(const BoxCollider& spawnBox, bool inAir) {
    Random& random = *Chance;
    Vec3 offset{random.Float(-0.5f, 0.5f), random.Float(-0.5f, 0.5f), random.Float(-0.5f, 0.5f)};
    Vec3 point = spawnBox.object.ToWorld(spawnBox.Center() + offset * spawnBox.Size());
    if (inAir) return point;
    Hit ground = FirmGround::Below(point, Physics::Unlimited);
    if (!ground) LogWarning("spawner raycast missed level, check box col pos");
    return ground ? ground.point : Vec3();
}
