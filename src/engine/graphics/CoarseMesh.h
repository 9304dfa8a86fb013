#pragma once
// For the sources of this folder only.

#include "engine/media/MeshData.h"
#include <atomic>
#include <memory>

// Fewer triangles for what is seen from far away, in levels that grow ever coarser.
struct CoarseMesh {
    struct Level {
        size_t first = 0, count = 0; // of its indices
        float error = 0;             // metres that the surface may lie off its place
    };
    std::vector<MeshData::Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Level> levels; // without the mesh itself; none when there is little to gain

    CoarseMesh() = default;
    explicit CoarseMesh(const MeshData& mesh);

    // One that is made on another thread, unless it is wanted at once.
    struct Order;
    static std::shared_ptr<Order> Make(std::shared_ptr<const MeshData> mesh, bool atOnce);
};

struct CoarseMesh::Order {
    std::shared_ptr<const MeshData> mesh;
    CoarseMesh result;
    std::atomic<bool> isDone = false; // nobody else touches the result before
};
