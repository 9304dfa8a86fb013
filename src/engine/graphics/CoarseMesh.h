#pragma once
// For the sources of this folder only.

#include "engine/media/MeshData.h"
#include <atomic>
#include <memory>

// Versions of a mesh with fewer triangles, for the distance. Each level is coarser than the one before.
struct CoarseMesh {
    struct Level {
        size_t first = 0, count = 0; // of its indices
        float error = 0;             // metres that its surface may be away from the mesh's
    };
    std::vector<MeshData::Vertex> vertices;
    std::vector<uint32_t> indices; // the mesh's own vertices have the first numbers, then come those above
    std::vector<Level> levels;     // empty if there is little to gain

    CoarseMesh() = default;
    explicit CoarseMesh(const MeshData& mesh);

    // Makes the levels on another thread. Those of a model are kept for the next start.
    struct Order;
    static std::shared_ptr<Order> Make(std::shared_ptr<const MeshData> mesh, bool isModel);
};

struct CoarseMesh::Order {
    void Do();

    std::shared_ptr<const MeshData> mesh;
    bool isModel = false;
    CoarseMesh result;
    std::atomic<bool> isDone = false; // other threads must not read the result before
};
