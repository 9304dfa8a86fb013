#include "engine/math/Bounds.h"

void Bounds::Add(Vec3 p) {
    min = Min(min, p);
    max = Max(max, p);
}

void Bounds::Add(const Bounds& other) {
    if (other.IsEmpty()) return;
    Add(other.min);
    Add(other.max);
}

bool Bounds::Contains(Vec3 p) const {
    return p.x >= min.x && p.y >= min.y && p.z >= min.z && p.x <= max.x && p.y <= max.y && p.z <= max.z;
}

Bounds Bounds::Transformed(const Mat4& t) const {
    if (IsEmpty()) return {};
    Vec3 center = t.Point(Center()), e = Extents();
    auto reach = [&](int row) {
        return std::abs(t.m[0][row]) * e.x + std::abs(t.m[1][row]) * e.y + std::abs(t.m[2][row]) * e.z;
    };
    Vec3 extents{reach(0), reach(1), reach(2)};
    Bounds result;
    result.min = center - extents;
    result.max = center + extents;
    return result;
}
