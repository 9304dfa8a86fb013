#pragma once
// For the sources of this folder only.

#include "engine/graphics/CoarseMesh.h"
#include "engine/graphics/Gpu.h"
#include "engine/recipes/Mesh.h"

// A mesh on the graphics device.
class MeshUpload : public Mesh::Upload {
public:
    // Uploads the mesh if it isn't on the device yet.
    static MeshUpload& Of(const Mesh& mesh);
    // Sends some of the models that were loaded but not drawn yet, so that no frame has to send many.
    static void SendAhead();

    // Counts meshes in the order of their first use, so it is the same in each run, unlike an address.
    uint32_t Number() const { return _number; }
    // Whether the wind moves some of its points.
    bool Sways() const { return _sways; }

    // The coarsest level whose surface is at most that far from the mesh, in metres of the mesh's own space.
    uint8_t LevelFor(float error) const;
    int TriangleCount(int level) const { return static_cast<int>(_levels[level].count / 3); }
    // Draws `count` instances with the poses that begin at `first`.
    void Draw(int level, GLuint poses, uint32_t first, uint32_t count);

private:
    static MeshUpload& Begin(const Mesh& mesh, bool isModel);
    size_t Send(const MeshData& data);

    uint32_t _number = 0;
    bool _sways = false;
    std::vector<CoarseMesh::Level> _levels;     // the first is the mesh itself
    std::shared_ptr<CoarseMesh::Order> _coming; // the other levels
    GpuObject _vertexBuffer{GpuObject::Buffer}, _indexBuffer{GpuObject::Buffer};
};
