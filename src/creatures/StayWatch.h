#pragma once
#include "engine/math/Vector.h"

// How long something hasn't got out of a small circle: it may be stuck.
struct StayWatch {
    Vec3 from;
    float seconds = 0;

    // Once a step; returns the seconds.
    float Watch(Vec3 place, float radius);
};
