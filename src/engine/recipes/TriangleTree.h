#pragma once
#include "engine/math/Bounds.h"
#include <vector>

struct MeshData;

// Finds out what a ray meets in a mesh.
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
    // Whether the front of any triangle is closer than that.
    bool IsBlocked(Vec3 from, Vec3 direction, float distance) const;

private:
    struct Node {
        Bounds bounds;
        uint32_t first = 0,
                 count = 0; // triangles; without any, `first` is the second child and the next node the first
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
