#include "GameFramework/UI/UiMath.h"
#include "engine/math/Math.h"

namespace GameFramework {

int UiMath::ClampIndex(int index, int count) { return std::max(std::min(index, count - 1), 0); }
int UiMath::RepeatIndex(int index, int count) { return count > 0 ? (index % count + count) % count : 0; }

uint32_t UiMath::ColorToInt(Color color) {
    uint32_t packed = 0;
    for (float part : {color.r, color.g, color.b, color.a})
        packed = packed << 8 | static_cast<uint32_t>(RoundHalfEven(Clamp01(part) * 255));
    return packed;
}

Color UiMath::IntToColor(uint32_t color) {
    auto part = [color](int shift) { return static_cast<float>(color >> shift & 255) / 255; };
    return {part(24), part(16), part(8), part(0)};
}

static float LeftAfter(float strength, float deltaTime) {
    float milliseconds = RoundHalfEven(std::min(deltaTime, 1.0f) * 1000);
    return std::pow(1 - Clamp01(strength * 0.001f), milliseconds);
}

float UiMath::SpringLerp(float strength, float deltaTime) { return 1 - LeftAfter(strength, deltaTime); }

Vec3 UiMath::SpringDampen(Vec3& velocity, float strength, float deltaTime) {
    float left = LeftAfter(strength, deltaTime), lost = 1 - Clamp01(strength * 0.001f);
    Vec3 before = velocity;
    velocity = velocity * left;
    if (lost == 0) return {};
    // Without strength it just goes on.
    float milliseconds = lost < 1 ? (left - 1) / std::log(lost) : std::min(deltaTime, 1.0f) * 1000;
    return before * (milliseconds * 0.06f);
}

float UiMath::DistancePointToLineSegment(Vec2 point, Vec2 a, Vec2 b) {
    Vec2 line = b - a;
    float length = Dot(line, line);
    float share = length > 0 ? Clamp01(Dot(point - a, line) / length) : 0;
    return (point - (a + line * share)).Length();
}

float UiMath::DistanceToRectangle(const std::array<Vec2, 4>& corners, Vec2 point) {
    bool isInside = false;
    float distance = std::numeric_limits<float>::infinity();
    for (size_t i = 0; i < 4; i++) {
        Vec2 a = corners[i], b = corners[(i + 1) % 4];
        if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y))
            isInside = !isInside;
        distance = std::min(distance, DistancePointToLineSegment(point, a, b));
    }
    return isInside ? 0 : distance;
}

} // namespace GameFramework
