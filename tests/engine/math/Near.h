#pragma once
#include "engine/math/Vector.h"
#include <gtest/gtest.h>

inline void ExpectNear(Vec3 a, Vec3 b, float tolerance = 1e-4f, const char* file = __builtin_FILE(),
                       int line = __builtin_LINE()) {
    if (Distance(a, b) <= tolerance) return;
    ADD_FAILURE_AT(file, line)
        << a.x << " " << a.y << " " << a.z << " != " << b.x << " " << b.y << " " << b.z;
}
