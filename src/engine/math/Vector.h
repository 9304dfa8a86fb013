/*
 * Small value types for points, directions and colours, with the arithmetic that the rest of the
 * engine builds on. Apart from lengths, normalising and the finite check, everything here also
 * works in constant expressions. Vectors start at zero, colours at opaque white. Nothing checks
 * its input: a division by zero gives infinities or NaN, which then spread through later results.
 */
#pragma once
// Vectors and colours. Metres; x right, y up, z forward.

#include <cmath>

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    // The compound operators go through the binary ones, so both forms give the same result.
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float f) { return *this = *this * f; }
    // Compares exactly, without a tolerance: results of different calculations may differ in the
    // last bit, and NaN is unequal even to itself.
    constexpr bool operator==(const Vec2&) const = default;

    // Saves the square root where lengths are only compared; the other side must then be squared
    // too. (3, 4) gives 25, while Length gives 5.
    constexpr float SqrLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SqrLength()); }
    Vec2 Normalized() const;
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}

    // Only declared here, because Vec3 is still incomplete inside its own body; the values follow
    // below.
    static const Vec3 Zero, One, Right, Up, Forward;

    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float f) { return *this = *this * f; }
    constexpr bool operator==(const Vec3&) const = default;

    constexpr float SqrLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SqrLength()); }
    // Zero when shorter than 1e-5.
    Vec3 Normalized() const;
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }
};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vec4&) const = default;
};

constexpr Vec2 operator*(float f, Vec2 v) { return v * f; }
constexpr Vec3 operator*(float f, Vec3 v) { return v * f; }

// Min and Max compare each component by itself.
constexpr Vec2 Min(Vec2 a, Vec2 b) { return {b.x < a.x ? b.x : a.x, b.y < a.y ? b.y : a.y}; }
// Max of (1, 5) and (3, 2) is (3, 5), which is neither of the two. Where the components are equal
// or one is NaN, that of `a` is kept.
constexpr Vec2 Max(Vec2 a, Vec2 b) { return {a.x < b.x ? b.x : a.x, a.y < b.y ? b.y : a.y}; }
constexpr Vec3 Min(Vec3 a, Vec3 b) {
    return {b.x < a.x ? b.x : a.x, b.y < a.y ? b.y : a.y, b.z < a.z ? b.z : a.z};
}
constexpr Vec3 Max(Vec3 a, Vec3 b) {
    return {a.x < b.x ? b.x : a.x, a.y < b.y ? b.y : a.y, a.z < b.z ? b.z : a.z};
}

// Positive when the vectors point to the same side, 0 at a right angle. For vectors of length 1 it
// is the cosine of the angle.
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The order matters: Right with Up gives Forward, Up with Right gives the opposite. Parallel
// vectors give zero.
constexpr Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }

// Inline, so that all sources which include this header share one definition.
inline constexpr Vec3 Vec3::Zero{0, 0, 0}, Vec3::One{1, 1, 1}, Vec3::Right{1, 0, 0}, Vec3::Up{0, 1, 0},
    Vec3::Forward{0, 0, 1};

// Components from 0 to 1, not premultiplied.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

    static const Color White, Black, Clear;

    // Tints one colour with another. White changes nothing; alpha is multiplied too, so 0.5 with
    // 0.5 leaves 0.25.
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
    // Sums may exceed 1, as nothing is clamped here; ToPixel clamps when it makes bytes.
    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr bool operator==(const Color&) const = default;
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0};
