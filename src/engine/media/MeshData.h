#pragma once
#include "engine/math/Bounds.h"
#include "engine/media/Image.h"
#include <string>

// Triangles in memory, clockwise as seen from their front (left-handed space).
struct MeshData {
    struct Vertex {
        Vec3 position, normal;
        Vec2 uv;
        Pixel color{255, 255, 255, 255};
        uint8_t bones[4] = {};               // indices into `bones`
        uint8_t weights[4] = {255, 0, 0, 0}; // adding up to 255
    };
    // Skinned meshes name their bones; scene objects of those names move them.
    struct Bone {
        std::string name;
        int parent = -1; // always before its children
        Vec3 position;   // rest pose, relative to the parent
        Quat rotation;
    };

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Bone> bones;

    Bounds GetBounds() const;
};
