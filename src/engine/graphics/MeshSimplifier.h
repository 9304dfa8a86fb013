#pragma once
// For the sources of this folder only.

#include "engine/media/MeshData.h"
#include <array>

// Takes points away from a mesh where its surface hardly changes without them.
class MeshSimplifier {
public:
    struct Triangle {
        std::array<uint32_t, 3> points;
        size_t first = 0; // of its corners in the mesh's indices; they still say what it looks like
        Vec3 normal;
        bool isAtRim = false; // of a sheet that has triangles on both sides
        bool isGone = false;
    };

    explicit MeshSimplifier(const MeshData& mesh);
    // Moves the surface by about so many metres at most.
    void Simplify(float error);

    const std::vector<Triangle>& Triangles() const { return _triangles; }
    Vec3 PositionOf(uint32_t point) const { return _points[point].position; }

private:
    // The sum of squared distances to some planes, as a function of the place.
    struct Quadric {
        std::array<double, 10> m{}; // xx xy xz xw yy yz yw zz zw ww
        void AddPlane(Vec3 normal, Vec3 point, double weight) {
            double x = normal.x, y = normal.y, z = normal.z, w = -double{Dot(normal, point)};
            double terms[] = {x * x, x * y, x * z, x * w, y * y, y * z, y * w, z * z, z * w, w * w};
            for (size_t i = 0; i < m.size(); i++) m[i] += terms[i] * weight;
        }
        void Add(const Quadric& other) {
            for (size_t i = 0; i < m.size(); i++) m[i] += other.m[i];
        }
        double At(Vec3 p) const {
            double x = p.x, y = p.y, z = p.z;
            return x * (m[0] * x + 2 * (m[1] * y + m[2] * z + m[3])) +
                   y * (m[4] * y + 2 * (m[5] * z + m[6])) + z * (m[7] * z + 2 * m[8]) + m[9];
        }
    };
    struct Point {
        Vec3 position, color;
        Quadric planes;
        uint32_t first = 0, count = 0; // of its corners
    };

    Vec3 NormalOf(const Triangle& triangle) const;
    void FindPlanes();
    void FindCorners();
    void Round(double limit);
    bool Merge(uint32_t to, uint32_t from, double limit);
    bool Flips(uint32_t point, uint32_t other, Vec3 place) const;

    std::vector<Point> _points;
    std::vector<Triangle> _triangles;
    std::vector<uint32_t> _corners; // triangles around each point
    std::vector<bool> _touched;     // points that are done for this round
};
