#include "engine/math/Math.h"

Vec2 Vec2::Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vec2{};
}

Vec3 Vec3::Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vec3{};
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
    float half = degrees * DegToRad / 2;
    Vec3 v = axis.Normalized() * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quat Quat::Euler(float x, float y, float z) {
    return AngleAxis(y, Vec3::Up) * AngleAxis(x, Vec3::Right) * AngleAxis(z, Vec3::Forward);
}

Quat Quat::Look(Vec3 forward, Vec3 up) {
    forward = forward.Normalized();
    if (forward == Vec3::Zero) return Identity;
    Vec3 right = Cross(up, forward).Normalized();
    if (right == Vec3::Zero) return FromTo(Vec3::Forward, forward);
    up = Cross(forward, right);

    // From the rotation matrix with the columns right, up, forward: divide by the largest component.
    float trace = right.x + up.y + forward.z;
    Quat q;
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        q = {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    } else if (right.x > up.y && right.x > forward.z) {
        float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        q = {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    } else if (up.y > forward.z) {
        float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        q = {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
    } else {
        float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
        q = {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
    }
    return q.Normalized();
}

Quat Quat::FromTo(Vec3 from, Vec3 to) {
    from = from.Normalized();
    to = to.Normalized();
    float dot = Dot(from, to);
    if (dot < -0.99999f) {
        Vec3 side = Cross(std::abs(from.x) < 0.9f ? Vec3::Right : Vec3::Up, from);
        return AngleAxis(180, side);
    }
    Vec3 axis = Cross(from, to);
    return Quat{axis.x, axis.y, axis.z, 1 + dot}.Normalized();
}

Quat Quat::operator*(Quat o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
            w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Quat::operator*(Vec3 v) const {
    Vec3 u{x, y, z};
    Vec3 t = Cross(u, v) * 2;
    return v + t * w + Cross(u, t);
}

Quat Quat::Normalized() const {
    float length = std::sqrt(Dot(*this, *this));
    if (length < 1e-6f) return Identity;
    return {x / length, y / length, z / length, w / length};
}

Vec3 Quat::ToEuler() const {
    Vec3 forward = Forward(), right = Right(), up = Up();
    float pitch = std::asin(std::clamp(-forward.y, -1.0f, 1.0f)), yaw, roll;
    if (std::abs(forward.y) > 0.99999f) { // looking straight up or down: all turning goes to the yaw
        yaw = std::atan2(-right.z, right.x);
        roll = 0;
    } else {
        yaw = std::atan2(forward.x, forward.z);
        roll = std::atan2(right.y, up.y);
    }
    return {Repeat(pitch * RadToDeg, 360), Repeat(yaw * RadToDeg, 360), Repeat(roll * RadToDeg, 360)};
}

void Quat::ToAngleAxis(float& degrees, Vec3& axis) const {
    Quat q = Normalized();
    float sine = std::sqrt(std::max(0.0f, 1 - q.w * q.w));
    degrees = 2 * std::atan2(sine, q.w) * RadToDeg;
    axis = sine < 1e-6f ? Vec3::Right : Vec3{q.x, q.y, q.z} / sine;
}

float Angle(Quat a, Quat b) {
    float dot = std::min(std::abs(Dot(a, b)), 1.0f);
    return dot > 0.999999f ? 0 : 2 * std::acos(dot) * RadToDeg;
}

Quat SlerpUnclamped(Quat a, Quat b, float t) {
    float dot = Dot(a, b);
    if (dot < 0) {
        b = {-b.x, -b.y, -b.z, -b.w};
        dot = -dot;
    }
    float wa = 1 - t, wb = t;
    if (dot < 0.9995f) {
        float angle = std::acos(dot), sine = std::sin(angle);
        wa = std::sin((1 - t) * angle) / sine;
        wb = std::sin(t * angle) / sine;
    }
    return Quat{a.x * wa + b.x * wb, a.y * wa + b.y * wb, a.z * wa + b.z * wb, a.w * wa + b.w * wb}
        .Normalized();
}

Quat Slerp(Quat a, Quat b, float t) { return SlerpUnclamped(a, b, Clamp01(t)); }

Quat RotateTowards(Quat from, Quat to, float maxDegrees) {
    float angle = Angle(from, to);
    return angle <= maxDegrees ? to : SlerpUnclamped(from, to, maxDegrees / angle);
}
