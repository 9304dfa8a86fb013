#include "GameFramework/UI/UiMath.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/graphics/Camera.h"

namespace GameFramework {

int UiMath::ClampIndex(int index, int count) { return std::max(std::min(index, count - 1), 0); }
int UiMath::RepeatIndex(int index, int count) { return count > 0 ? (index % count + count) % count : 0; }

float UiMath::WrapAngle(float angle) { return std::remainder(angle, 360.0f); }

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

int UiMath::HexToDecimal(char digit) {
    if (digit >= '0' && digit <= '9') return digit - '0';
    char letter = static_cast<char>(digit | 0x20);
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : 15;
}

char UiMath::DecimalToHexChar(int number) { return "0123456789ABCDEF"[ClampIndex(number, 16)]; }

std::string UiMath::Hex(uint32_t number, int digits) {
    std::string text;
    while (digits-- > 0) text += DecimalToHexChar(static_cast<int>(number >> digits * 4 & 15));
    return text;
}

std::string UiMath::IntToBinary(uint32_t number, int bits) {
    std::string text;
    while (bits-- > 0) {
        if (bits == 23 || bits == 15 || bits == 7) text += ' ';
        text += number >> bits & 1 ? '1' : '0';
    }
    return text;
}

// ---- Over time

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
    // Without strength, the speed stays the same.
    float milliseconds = lost < 1 ? (left - 1) / std::log(lost) : std::min(deltaTime, 1.0f) * 1000;
    return before * (milliseconds * 0.06f);
}

Vec2 UiMath::SpringDampen(Vec2& velocity, float strength, float deltaTime) {
    Vec3 speed{velocity.x, velocity.y}, way = SpringDampen(speed, strength, deltaTime);
    velocity = {speed.x, speed.y};
    return {way.x, way.y};
}

float UiMath::RotateTowards(float from, float to, float maxAngle) {
    return from + std::clamp(DeltaAngle(from, to), -maxAngle, maxAngle);
}

// ---- Rectangles

static Vec2 WholePixels(Vec2 v) { return {RoundHalfEven(v.x), RoundHalfEven(v.y)}; }
static Rect UpsideDown(const Rect& shares) {
    return {{shares.min.x, 1 - shares.max.y}, {shares.max.x, 1 - shares.min.y}};
}

Rect UiMath::ConvertToTexCoords(const Rect& pixels, Vec2 size) {
    if (size.x == 0 || size.y == 0) return pixels;
    Vec2 share{1 / size.x, 1 / size.y};
    return UpsideDown({pixels.min * share, pixels.max * share});
}

Rect UiMath::ConvertToPixels(const Rect& shares, Vec2 size, bool round) {
    Rect flipped = UpsideDown(shares), pixels{flipped.min * size, flipped.max * size};
    return round ? MakePixelPerfect(pixels) : pixels;
}

Rect UiMath::MakePixelPerfect(const Rect& pixels) {
    return {WholePixels(pixels.min), WholePixels(pixels.max)};
}
Rect UiMath::MakePixelPerfect(const Rect& shares, Vec2 size) {
    return ConvertToTexCoords(ConvertToPixels(shares, size, true), size);
}

Vec2 UiMath::ConstrainRect(const Rect& rect, const Rect& area) {
    Vec2 excess = Max(rect.Size() - area.Size(), {});
    return Max(area.min - excess - rect.min, {}) - Max(rect.max - area.max - excess, {});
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

float UiMath::DistanceToRectangle(const std::array<Vec3, 4>& corners, Vec2 pixel, const Camera& camera) {
    std::array<Vec2, 4> seen;
    for (size_t i = 0; i < 4; i++) {
        Vec3 corner = camera.ToScreen(corners[i]);
        seen[i] = {corner.x, corner.y};
    }
    return DistanceToRectangle(seen, pixel);
}

// ---- Screens

int UiMath::AdjustByDPI(float height, float dotsPerInch) {
    static constexpr float Usual = 96;
    int adjusted = ToInt(RoundHalfEven(height * Usual / (dotsPerInch > 0 ? dotsPerInch : Usual)));
    return adjusted + (adjusted & 1);
}

Vec3 UiMath::WorldToLocalPoint(Vec3 worldPos, const Camera& worldCam, const Camera& uiCam,
                               const Object* relativeTo) {
    Vec3 pixel = worldCam.ToScreen(worldPos);
    Vec2 share{pixel.x / worldCam.Pixels().x, pixel.y / worldCam.Pixels().y};
    Vec3 point = UiTools::PointAhead(uiCam, share, pixel.z);
    const Object* space = relativeTo ? relativeTo->Parent() : nullptr;
    return space ? space->ToLocal(point) : point;
}

bool UiMath::OverlayPosition(Object& object, Vec3 worldPos, const Camera& camera) {
    static constexpr float OutOfSight = -10000;
    Vec3 pixel = camera.ToScreen(worldPos);
    bool isAhead = pixel.z > 0;
    object.SetPosition({isAhead ? pixel.x : OutOfSight, pixel.y, 0});
    return isAhead;
}

} // namespace GameFramework
