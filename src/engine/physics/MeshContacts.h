#pragma once
// For the sources of this folder only.

#include <btBulletCollisionCommon.h>

// Finds the places where shapes touch meshes. Bullet's own way takes each triangle as a thin plate of its own: shapes
// stumble over the edges between triangles, and fall through once they have sunk in. Here a mesh is the surface of
// solid ground: it only pushes to its front, and an edge between two triangles that continue each other doesn't stop
// anything.
class MeshContacts final : public btCollisionAlgorithm {
public:
    static void Register(btCollisionDispatcher& dispatcher);

    MeshContacts(const btCollisionAlgorithmConstructionInfo& info, const btCollisionObjectWrapper* a,
                 const btCollisionObjectWrapper* b, bool isMeshFirst);
    ~MeshContacts() override;

    void processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                          const btDispatcherInfo& info, btManifoldResult* result) override;
    btScalar calculateTimeOfImpact(btCollisionObject*, btCollisionObject*, const btDispatcherInfo&,
                                   btManifoldResult*) override {
        return 1;
    }
    void getAllContactManifolds(btManifoldArray& manifolds) override {
        if (_ownsManifold) manifolds.push_back(_manifold);
    }

private:
    template<class Last> void KeepImpulses(const Last& last);

    btPersistentManifold* _manifold;
    bool _ownsManifold;
    bool _isMeshFirst;
};
