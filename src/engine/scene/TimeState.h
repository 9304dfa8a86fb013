#pragma once
// For the sources of this folder only.

#include "engine/core/World.h"
#include "engine/scene/Time.h"

struct TimeState {
    static TimeState& Get();

    double now = 0, real = 0, stepTime = 0, pictureStart = 0;
    float delta = 0, realDelta = 0, scale = 1;
    int stepRate = 50;
    uint64_t frame = 0, step = 0;
    bool steady = false;
};
