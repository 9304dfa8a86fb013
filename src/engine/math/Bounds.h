#pragma once
#include "engine/math/Matrix.h"
#include <limits>

// An axis-aligned box; empty until something is added.
struct Bounds {
    Vec3 min{std::numeric_limits<float>::max(), std::numeric_limits<float>::max(),
             std::numeric_limits<float>::max()};
    Vec3 max = -min;

    bool IsEmpty() const { return min.x > max.x; }
    Vec3 Center() const { return (min + max) * 0.5f; }
    Vec3 Extents() const { return (max - min) * 0.5f; }
    void Add(Vec3 point);
    void Add(const Bounds& other);
    bool Contains(Vec3 point) const;
    // The box around this one after the transformation.
    Bounds Transformed(const Mat4& matrix) const;
};
