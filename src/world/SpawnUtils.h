#pragma once
#include "engine/math/Vector.h"

class BoxCollider;

class SpawnUtils {
public:
    // Returns a random place in the box, or on the ground below it; zero when there is no ground.
    static Vec3 GetRandomSpawnPoint(const BoxCollider& spawnBox, bool inAir);
};
