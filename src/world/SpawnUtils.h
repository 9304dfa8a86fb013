#pragma once
#include "engine/math/Vector.h"

class BoxCollider;

class SpawnUtils {
public:
    // A random place in a box, or on the ground below the box; zero when there is no ground.
    static Vec3 GetRandomSpawnPoint(const BoxCollider& spawnBox, bool inAir);
};
