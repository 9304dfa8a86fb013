#pragma once
#include "engine/math/Quat.h"

// Column-major 4x4 matrix: m[column][row], as the graphics library takes it.
struct Mat4 {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    static Mat4 Pose(Vec3 position, Quat rotation, Vec3 scale);
    // View and projection are the only places that know that the graphics library is right-handed.
    static Mat4 View(Vec3 position, Quat rotation);
    static Mat4 Perspective(float verticalFov, float aspect, float near, float far);
    static Mat4 Orthographic(float halfHeight, float aspect, float near, float far);

    Mat4 operator*(const Mat4& o) const;
    Vec3 Point(Vec3 p) const;
    Vec3 Direction(Vec3 d) const;
    // Clip-space position before the division by w.
    Vec4 Project(Vec3 p) const;
    Mat4 Inverse() const;
};
