#include "engine/math/Math.h"

float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }

float SmoothStep(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}

float MoveTowards(float from, float to, float maxDelta) {
    if (std::abs(to - from) <= maxDelta) return to;
    return from + std::copysign(maxDelta, to - from);
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float maxDelta) {
    float distance = Distance(from, to);
    if (distance <= maxDelta || distance == 0) return to;
    return from + (to - from) * (maxDelta / distance);
}

template<class T> static T Damp(T current, T target, T& velocity, float time, float dt) {
    if (dt <= 0) return current;
    float omega = 2 / std::max(time, 0.0001f);
    float decay = std::exp(-omega * dt);
    T offset = current - target;
    T impulse = (velocity + offset * omega) * dt;
    velocity = (velocity - impulse * omega) * decay;
    return target + (offset + impulse) * decay;
}

float SmoothDamp(float current, float target, float& velocity, float time, float dt) {
    return Damp(current, target, velocity, time, dt);
}
Vec2 SmoothDamp(Vec2 current, Vec2 target, Vec2& velocity, float time, float dt) {
    return Damp(current, target, velocity, time, dt);
}
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float time, float dt) {
    return Damp(current, target, velocity, time, dt);
}

float Repeat(float value, float length) {
    if (length <= 0) return 0;
    float wrapped = value - std::floor(value / length) * length;
    return wrapped >= length ? 0 : wrapped; // a tiny negative value rounds up to the length itself
}

float DeltaAngle(float from, float to) {
    float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}

float Angle(Vec3 a, Vec3 b) { return std::atan2(Cross(a, b).Length(), Dot(a, b)) * RadToDeg; }

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
    return std::copysign(Angle(from, to), Dot(axis, Cross(from, to)));
}

Vec3 ProjectOnPlane(Vec3 v, Vec3 normal) {
    float length = normal.SqrLength();
    return length < 1e-10f ? v : v - normal * (Dot(v, normal) / length);
}

bool Approximately(float a, float b) {
    float larger = std::max(std::abs(a), std::abs(b));
    return std::abs(a - b) < std::max(1e-6f * larger, 8 * 1.4e-45f);
}

float RoundHalfEven(float value) { return std::nearbyint(value); }

int32_t ToInt(double value) {
    if (std::isnan(value)) return 0;
    return static_cast<int32_t>(std::clamp(value, -2147483648.0, 2147483647.0));
}
