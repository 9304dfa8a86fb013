#pragma once
// For the sources of this folder only.

#include <btBulletCollisionCommon.h>
#include <memory>

class btManifoldPoint;
struct MeshData;
struct MeshSurface;

// The triangles of a mesh, at a scale. What the library makes of them is shared by all shapes of the mesh.
class MeshShape final : public btScaledBvhTriangleMeshShape {
public:
    MeshShape(const std::shared_ptr<const MeshData>& mesh, const btVector3& scale);

    // When the shape is one of several of a body, its user index tells which; triangles pass it on as their part.
    void processAllTriangles(btTriangleCallback* callback, const btVector3& min,
                             const btVector3& max) const override;

    // The library lets things stumble over the seams between triangles. This turns such contacts upright; objects with
    // meshes need the flag CF_CUSTOM_MATERIAL_CALLBACK for it.
    static bool SmoothContact(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int aTriangle,
                              const btCollisionObjectWrapper* b, int, int bTriangle);

private:
    MeshShape(std::shared_ptr<MeshSurface> surface, const btVector3& scale);
    void ProcessScaled(btTriangleCallback* callback, const btVector3& min, const btVector3& max) const;
    btVector3 SmoothNormal(int triangle, const btVector3* corners, const btVector3& face, const btVector3& at,
                           const btVector3& normal) const;

    std::shared_ptr<MeshSurface> _surface;
};

// A solid volume around all points of a mesh.
std::unique_ptr<btConvexHullShape> MakeHull(const MeshData& mesh, const btVector3& scale);
