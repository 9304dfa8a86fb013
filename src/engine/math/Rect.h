/*
 * An axis-aligned box that holds its low edges but not its high ones, so adjoining rectangles
 * share no point.
 */
#pragma once
#include "engine/math/Vector.h"

// A rectangle, y up.
struct Rect {
    Vec2 min, max;

    constexpr Vec2 Size() const { return max - min; }
    constexpr Vec2 Center() const { return (min + max) * 0.5f; }
    constexpr bool Contains(Vec2 p) const {
        return p.x >= min.x && p.x < max.x && p.y >= min.y && p.y < max.y;
    }
    constexpr bool operator==(const Rect&) const = default;
};
