#pragma once
// Scalar helpers and interpolation. Plain names clamp their factor to 0..1, "Unclamped" ones don't.

#include "engine/math/Quat.h"
#include <algorithm>
#include <cstdint>
#include <numbers>

inline constexpr float Pi = std::numbers::pi_v<float>;
inline constexpr float DegToRad = Pi / 180, RadToDeg = 180 / Pi;

constexpr float Clamp01(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }

constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 LerpUnclamped(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr Vec3 LerpUnclamped(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
constexpr Color LerpUnclamped(Color a, Color b, float t) { return a * (1 - t) + b * t; }
template<class T> constexpr T Lerp(T a, T b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
// Where `value` lies between a and b, from 0 to 1; 0 when a equals b.
float InverseLerp(float a, float b, float value);
float SmoothStep(float t);

float MoveTowards(float from, float to, float maxDelta);
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxDelta);

// A critically damped spring that reaches its target in about `time` seconds; `velocity` is carried between
// calls.
float SmoothDamp(float current, float target, float& velocity, float time, float dt);
Vec2 SmoothDamp(Vec2 current, Vec2 target, Vec2& velocity, float time, float dt);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float time, float dt);

// `value` wrapped into 0..length.
float Repeat(float value, float length);
// The signed difference between two angles, -180..180.
float DeltaAngle(float from, float to);
float Angle(Vec3 a, Vec3 b);
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);
Vec3 ProjectOnPlane(Vec3 v, Vec3 normal);
constexpr Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; } // without the height

// Equal but for rounding: the difference stays under 1e-6 of the larger value.
bool Approximately(float a, float b);
float RoundHalfEven(float value);
// Truncates toward zero. A value that is too large for an int becomes the nearest int, not-a-number becomes 0.
int32_t ToInt(double value);
