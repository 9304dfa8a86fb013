#pragma once
// For the sources of this folder only.

#include <btBulletCollisionCommon.h>
#include <memory>

struct MeshData;
struct MeshSurface;

// The triangles of a mesh, at a scale. All shapes of the mesh share one search tree.
class MeshShape final : public btScaledBvhTriangleMeshShape {
public:
    MeshShape(const std::shared_ptr<const MeshData>& mesh, const btVector3& scale);
    // Makes the search tree of the mesh ahead. It is kept as long as the result.
    static std::shared_ptr<const void> Prepare(const std::shared_ptr<const MeshData>& mesh);

    void processAllTriangles(btTriangleCallback* callback, const btVector3& min,
                             const btVector3& max) const override;
    // The neighbour beyond an edge shares two corners with the triangle; this finds its third one. False at the rim of
    // the mesh, where there is no neighbour.
    bool FindFarCorner(int triangle, int edge, btVector3& corner) const;

private:
    MeshShape(std::shared_ptr<MeshSurface> surface, const btVector3& scale);

    std::shared_ptr<MeshSurface> _surface;
};

// A solid volume around all points of a mesh, with its middle at the origin.
std::unique_ptr<btConvexHullShape> MakeHull(const std::shared_ptr<const MeshData>& mesh,
                                            const btVector3& scale);
