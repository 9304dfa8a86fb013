#pragma once
#include "engine/math/Vector.h"

// A rotation. `a * b` turns by b first, then by a.
// Euler angles are degrees, turned about z, then x, then y, and read back in 0..360.
// Positive yaw turns right, positive pitch looks down.
struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quat Identity;
    static Quat Euler(float x, float y, float z);
    static Quat Euler(Vec3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    static Quat AngleAxis(float degrees, Vec3 axis);
    // Looks along `forward`, with any roll if that is parallel to `up`; identity if `forward` is zero.
    static Quat Look(Vec3 forward, Vec3 up = Vec3::Up);
    // The shortest turn that brings one direction onto the other.
    static Quat FromTo(Vec3 from, Vec3 to);

    Quat operator*(Quat o) const;
    Vec3 operator*(Vec3 v) const;
    constexpr bool operator==(const Quat&) const = default;

    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
    Quat Normalized() const;
    Vec3 ToEuler() const;
    void ToAngleAxis(float& degrees, Vec3& axis) const;
    Vec3 Forward() const { return *this * Vec3::Forward; }
    Vec3 Up() const { return *this * Vec3::Up; }
    Vec3 Right() const { return *this * Vec3::Right; }
};

inline constexpr Quat Quat::Identity{0, 0, 0, 1};

constexpr float Dot(Quat a, Quat b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
float Angle(Quat a, Quat b);
Quat Slerp(Quat a, Quat b, float t);
Quat SlerpUnclamped(Quat a, Quat b, float t);
Quat RotateTowards(Quat from, Quat to, float maxDegrees);
