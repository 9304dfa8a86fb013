#pragma once
#include "engine/data/Record.h"
#include "engine/math/Vector.h"

// How a right hand pulls through water. The left hand does the same, mirrored.
struct SwimStroke {
    RECORD(SwimStroke)
    Vec3 Stretched, DrawnIn;
    float Width = 0; // of the curve in which the hand comes back to the body

    Vec3 At(float time) const; // `time` 0..1: stretched at 0 and 1, drawn in at 0.5
};
