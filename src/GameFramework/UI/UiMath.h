#pragma once
#include "engine/math/Math.h"
#include "engine/math/Rect.h"
#include <array>
#include <string>

class Camera;
class Object;

namespace GameFramework {

class UiMath {
public:
    static int ClampIndex(int index, int count);
    // Starts again at the ends: -1 gives the last index.
    static int RepeatIndex(int index, int count);
    static float WrapAngle(float angle); // to -180 ... 180 degrees
    static float Wrap01(float value) { return value - std::floor(value); }

    // ---- Colors and bits
    // Red is the highest byte, alpha the lowest.
    static uint32_t ColorToInt(Color color);
    static Color IntToColor(uint32_t color);
    static int HexToDecimal(char digit); // 15 if it isn't a hexadecimal digit
    static char DecimalToHexChar(int number);
    static std::string DecimalToHex8(uint32_t number) { return Hex(number, 2); }
    static std::string DecimalToHex24(uint32_t number) { return Hex(number, 6); }
    static std::string DecimalToHex32(uint32_t number) { return Hex(number, 8); }
    static std::string IntToBinary(uint32_t number, int bits); // with a space between bytes

    // ---- Over time
    // The share of the way to go in this time, the same at any frame rate: each millisecond takes strength / 1000 of
    // what is left.
    static float SpringLerp(float strength, float deltaTime);
    template<class T> static T SpringLerp(T from, T to, float strength, float deltaTime) {
        return Lerp(from, to, SpringLerp(strength, deltaTime));
    }
    static Quat SpringLerp(Quat from, Quat to, float strength, float deltaTime) {
        return Slerp(from, to, SpringLerp(strength, deltaTime));
    }
    // Slows the velocity down in the same way, and returns how far it has moved. The velocity is the way in 1/60 s.
    static Vec3 SpringDampen(Vec3& velocity, float strength, float deltaTime);
    static Vec2 SpringDampen(Vec2& velocity, float strength, float deltaTime);
    static float RotateTowards(float from, float to, float maxAngle); // takes the shorter way round

    // ---- Rectangles
    // Convert between pixels, counted from a picture's upper left corner, and shares, counted from its lower left one.
    static Rect ConvertToTexCoords(const Rect& pixels, Vec2 size);
    static Rect ConvertToPixels(const Rect& shares, Vec2 size, bool round);
    static Rect MakePixelPerfect(const Rect& pixels);
    static Rect MakePixelPerfect(const Rect& shares, Vec2 size);
    // How far the rectangle must move to be inside the area, or to cover the area if it is larger.
    static Vec2 ConstrainRect(const Rect& rect, const Rect& area);

    static float DistancePointToLineSegment(Vec2 point, Vec2 a, Vec2 b);
    // 0 inside. The corners must be in order around the rectangle.
    static float DistanceToRectangle(const std::array<Vec2, 4>& corners, Vec2 point);
    static float DistanceToRectangle(const std::array<Vec3, 4>& corners, Vec2 pixel, const Camera& camera);

    // ---- Screens
    // The height, as an even number, that looks as large as on a screen with 96 dots per inch. 0 dots per inch means
    // that the screen's value isn't known.
    static int AdjustByDPI(float height, float dotsPerInch);
    // Moves a part of the screen to where the player sees `worldPos`. If that is behind the camera, hides the part and
    // returns false.
    static bool OverlayPosition(Object& object, Vec3 worldPos, const Camera& camera);
    // Converts a place that `worldCam` sees to the place where `uiCam`, which looks at a screen, sees the same pixel.
    // If `relativeTo` is given, the result is in the space of its parent.
    static Vec3 WorldToLocalPoint(Vec3 worldPos, const Camera& worldCam, const Camera& uiCam,
                                  const Object* relativeTo = nullptr);

private:
    static std::string Hex(uint32_t number, int digits);
};

} // namespace GameFramework
