#include "engine/math/Matrix.h"
#include "engine/math/Math.h"
#include <utility>

Mat4 Mat4::Pose(Vec3 position, Quat rotation, Vec3 scale) {
    Vec3 x = rotation.Right() * scale.x, y = rotation.Up() * scale.y, z = rotation.Forward() * scale.z;
    return {{{x.x, x.y, x.z, 0},
             {y.x, y.y, y.z, 0},
             {z.x, z.y, z.z, 0},
             {position.x, position.y, position.z, 1}}};
}

Mat4 Mat4::View(Vec3 position, Quat rotation) {
    Vec3 x = rotation.Right(), y = rotation.Up(), z = -rotation.Forward();
    return {{{x.x, y.x, z.x, 0},
             {x.y, y.y, z.y, 0},
             {x.z, y.z, z.z, 0},
             {-Dot(x, position), -Dot(y, position), -Dot(z, position), 1}}};
}

Mat4 Mat4::Perspective(float verticalFov, float aspect, float near, float far) {
    float f = 1 / std::tan(verticalFov * DegToRad / 2);
    return {{{f / aspect, 0, 0, 0},
             {0, f, 0, 0},
             {0, 0, (far + near) / (near - far), -1},
             {0, 0, 2 * far * near / (near - far), 0}}};
}

Mat4 Mat4::Orthographic(float halfHeight, float aspect, float near, float far) {
    return {{{1 / (halfHeight * aspect), 0, 0, 0},
             {0, 1 / halfHeight, 0, 0},
             {0, 0, 2 / (near - far), 0},
             {0, 0, (far + near) / (near - far), 1}}};
}

Mat4 Mat4::operator*(const Mat4& o) const {
    Mat4 r;
    for (int c = 0; c < 4; c++)
        for (int row = 0; row < 4; row++)
            r.m[c][row] =
                m[0][row] * o.m[c][0] + m[1][row] * o.m[c][1] + m[2][row] * o.m[c][2] + m[3][row] * o.m[c][3];
    return r;
}

Vec3 Mat4::Point(Vec3 p) const { return Direction(p) + Vec3{m[3][0], m[3][1], m[3][2]}; }

Vec3 Mat4::Direction(Vec3 d) const {
    return {m[0][0] * d.x + m[1][0] * d.y + m[2][0] * d.z, m[0][1] * d.x + m[1][1] * d.y + m[2][1] * d.z,
            m[0][2] * d.x + m[1][2] * d.y + m[2][2] * d.z};
}

Vec4 Mat4::Project(Vec3 p) const {
    Vec3 v = Point(p);
    return {v.x, v.y, v.z, m[0][3] * p.x + m[1][3] * p.y + m[2][3] * p.z + m[3][3]};
}

Mat4 Mat4::Inverse() const {
    // Gauss-Jordan elimination with pivoting, in doubles: projections span many magnitudes.
    double a[4][8] = {};
    for (int row = 0; row < 4; row++) {
        for (int c = 0; c < 4; c++) a[row][c] = m[c][row];
        a[row][4 + row] = 1;
    }
    for (int c = 0; c < 4; c++) {
        int pivot = c;
        for (int row = c + 1; row < 4; row++)
            if (std::abs(a[row][c]) > std::abs(a[pivot][c])) pivot = row;
        if (a[pivot][c] == 0) return {};
        std::swap(a[c], a[pivot]);
        for (int k = 7; k >= c; k--) a[c][k] /= a[c][c];
        for (int row = 0; row < 4; row++)
            if (row != c)
                for (int k = 7; k >= c; k--) a[row][k] -= a[row][c] * a[c][k];
    }
    Mat4 r;
    for (int row = 0; row < 4; row++)
        for (int c = 0; c < 4; c++) r.m[c][row] = static_cast<float>(a[row][4 + c]);
    return r;
}
