#pragma once
#include "engine/data/Record.h"
#include "engine/math/Vector.h"

// How a right hand pulls through water; left ones do the same on their side.
struct SwimStroke {
    RECORD(SwimStroke)
    Vec3 Stretched, DrawnIn;
    float Width = 0; // of the bow in which it comes back to the body

    Vec3 At(float time) const; // 0 and 1 are stretched, half-way between them it is drawn in
};
