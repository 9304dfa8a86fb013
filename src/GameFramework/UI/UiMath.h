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
    // Round and round: -1 is the last one.
    static int RepeatIndex(int index, int count);
    static float WrapAngle(float angle); // from -180 to 180 degrees
    static float Wrap01(float value) { return value - std::floor(value); }

    // ---- Colors and bits
    // Red in the highest byte, alpha in the lowest.
    static uint32_t ColorToInt(Color color);
    static Color IntToColor(uint32_t color);
    static int HexToDecimal(char digit); // 15 for what is none
    static char DecimalToHexChar(int number);
    static std::string DecimalToHex8(uint32_t number) { return Hex(number, 2); }
    static std::string DecimalToHex24(uint32_t number) { return Hex(number, 6); }
    static std::string DecimalToHex32(uint32_t number) { return Hex(number, 8); }
    static std::string IntToBinary(uint32_t number, int bits); // a blank before each whole byte that follows

    // ---- Over time
    // The share of the way that is gone after that time, at any frame rate: each millisecond takes a thousandth of the
    // strength of what is left.
    static float SpringLerp(float strength, float deltaTime);
    template<class T> static T SpringLerp(T from, T to, float strength, float deltaTime) {
        return Lerp(from, to, SpringLerp(strength, deltaTime));
    }
    static Quat SpringLerp(Quat from, Quat to, float strength, float deltaTime) {
        return Slerp(from, to, SpringLerp(strength, deltaTime));
    }
    // Slows down likewise, and says how far it has gone meanwhile; the speed is for a frame of a sixtieth of a second.
    static Vec3 SpringDampen(Vec3& velocity, float strength, float deltaTime);
    static Vec2 SpringDampen(Vec2& velocity, float strength, float deltaTime);
    static float RotateTowards(float from, float to, float maxAngle); // the short way round

    // ---- Rectangles
    // Parts of a picture: pixels from its upper left corner, and shares of it from the lower left one.
    static Rect ConvertToTexCoords(const Rect& pixels, Vec2 size);
    static Rect ConvertToPixels(const Rect& shares, Vec2 size, bool round);
    static Rect MakePixelPerfect(const Rect& pixels);
    static Rect MakePixelPerfect(const Rect& shares, Vec2 size);
    // How far something has to move to be within an area, or to cover it when it is larger.
    static Vec2 ConstrainRect(const Rect& rect, const Rect& area);

    static float DistancePointToLineSegment(Vec2 point, Vec2 a, Vec2 b);
    // 0 within the corners, which go round.
    static float DistanceToRectangle(const std::array<Vec2, 4>& corners, Vec2 point);
    static float DistanceToRectangle(const std::array<Vec3, 4>& corners, Vec2 pixel, const Camera& camera);

    // ---- Screens
    // Even, and as large to the eye as on a screen with 96 dots an inch; 0 when nobody knows how many it has.
    static int AdjustByDPI(float height, float dotsPerInch);
    // Puts something of a flat screen where a place in the world is seen; out of sight, with false, when that is behind.
    static bool OverlayPosition(Object& object, Vec3 worldPos, const Camera& camera);
    // Where another camera, which looks at a screen, has to see something, for it to lie over what the first one sees. In
    // the space that the object `relativeTo` stands in, if one is given.
    static Vec3 WorldToLocalPoint(Vec3 worldPos, const Camera& worldCam, const Camera& uiCam,
                                  const Object* relativeTo = nullptr);

private:
    static std::string Hex(uint32_t number, int digits);
};

} // namespace GameFramework
