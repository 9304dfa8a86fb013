#pragma once
// For the sources of this folder only.

#include <btBulletCollisionCommon.h>

// Finds where things touch meshes. The library does that for one triangle after the other, as if each were a thin
// plate: things stumble over the seams, and what has once sunk in falls through. Here a mesh is the skin of solid
// ground: it pushes to its front alone, and knows which triangles go on beyond which edges.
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
