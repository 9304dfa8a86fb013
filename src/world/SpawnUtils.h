#pragma once
#include "engine/math/Vector.h"

class BoxCollider;

class SpawnUtils {
public:
    // Somewhere in a box, or on the ground below it; zero when there is none.
    static Vec3 GetRandomSpawnPoint(const BoxCollider& spawnBox, bool inAir);
};
