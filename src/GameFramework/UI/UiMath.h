#pragma once
#include "engine/math/Vector.h"
#include <array>
#include <cstdint>

namespace GameFramework {

class UiMath {
public:
    static int ClampIndex(int index, int count);
    // Round and round: -1 is the last one.
    static int RepeatIndex(int index, int count);

    // Red in the highest byte, alpha in the lowest.
    static uint32_t ColorToInt(Color color);
    static Color IntToColor(uint32_t color);

    // The share of the way that is gone after that time, at any frame rate: each millisecond takes a thousandth of the
    // strength of what is left.
    static float SpringLerp(float strength, float deltaTime);
    // Slows down likewise, and says how far it has gone meanwhile; the speed is for a frame of a sixtieth of a second.
    static Vec3 SpringDampen(Vec3& velocity, float strength, float deltaTime);

    static float DistancePointToLineSegment(Vec2 point, Vec2 a, Vec2 b);
    // 0 within the corners, which go round.
    static float DistanceToRectangle(const std::array<Vec2, 4>& corners, Vec2 point);
};

} // namespace GameFramework
