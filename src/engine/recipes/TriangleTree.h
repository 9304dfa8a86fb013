#pragma once
#include "engine/math/Bounds.h"
#include <cstdint>
#include <vector>

struct MeshData;

// Finds the triangle of a mesh that a ray hits.
class TriangleTree {
public:
    struct Hit {
        float distance = 0;
        uint32_t triangle = 0;
        float u = 0, v = 0; // weights of the second and third corner
    };

    explicit TriangleTree(const MeshData& mesh);

    // The nearest triangle closer than `hit.distance`, seen from either side.
    bool Find(Vec3 from, Vec3 direction, Hit& hit) const;
    // Whether the ray hits the front of any triangle within the distance.
    bool IsBlocked(Vec3 from, Vec3 direction, float distance) const;

private:
    struct Node {
        Bounds bounds;
        uint32_t first = 0,
                 count = 0; // triangles; if 0, the next node is the first child and `first` the second one
    };
    struct Triangle {
        Vec3 corner, toSecond, toThird;
        uint32_t index;
    };

    void Build(uint32_t first, uint32_t count, int depth);
    template<class Visit> void Walk(Vec3 from, Vec3 direction, float& distance, Visit visit) const;

    std::vector<Node> _nodes;
    std::vector<Triangle> _triangles;
};
