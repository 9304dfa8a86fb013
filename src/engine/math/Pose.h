#pragma once
#include "engine/math/Math.h"

// A position and a rotation. When b is given relative to a, `a * b` is b in the space in which a is given.
struct Pose {
    Vec3 position;
    Quat rotation;

    Vec3 operator*(Vec3 point) const { return position + rotation * point; }
    Pose operator*(const Pose& inner) const { return {*this * inner.position, rotation * inner.rotation}; }
    Pose Inverse() const { return {rotation.Inverse() * -position, rotation.Inverse()}; }
    bool operator==(const Pose&) const = default;
};

inline Pose LerpUnclamped(const Pose& a, const Pose& b, float t) {
    return {LerpUnclamped(a.position, b.position, t), SlerpUnclamped(a.rotation, b.rotation, t)};
}
inline Pose Lerp(const Pose& a, const Pose& b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
