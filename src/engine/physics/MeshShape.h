#pragma once
// For the sources of this folder only.

#include <btBulletCollisionCommon.h>
#include <memory>

struct MeshData;
struct MeshSurface;

// The triangles of a mesh, at a scale. What the library makes of them is shared by all shapes of the mesh.
class MeshShape final : public btScaledBvhTriangleMeshShape {
public:
    MeshShape(const std::shared_ptr<const MeshData>& mesh, const btVector3& scale);

    void processAllTriangles(btTriangleCallback* callback, const btVector3& min,
                             const btVector3& max) const override;
    // The far corner of the triangle beyond an edge; false at the rim of the mesh.
    bool FindFarCorner(int triangle, int edge, btVector3& corner) const;

private:
    MeshShape(std::shared_ptr<MeshSurface> surface, const btVector3& scale);

    std::shared_ptr<MeshSurface> _surface;
};

// A solid volume around all points of a mesh, with its middle at the origin.
std::unique_ptr<btConvexHullShape> MakeHull(const std::shared_ptr<const MeshData>& mesh,
                                            const btVector3& scale);
