#pragma once
#include "engine/math/Vector.h"

// Measures how long something has stayed within a small circle, because it may be stuck.
struct StayWatch {
    Vec3 from;
    float seconds = 0;

    // Call this once in each step. Returns the seconds.
    float Watch(Vec3 place, float radius);
};
