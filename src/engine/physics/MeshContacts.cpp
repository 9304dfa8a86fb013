#include "engine/physics/MeshContacts.h"
#include "engine/physics/MeshShape.h"
#include "engine/physics/ShapeMath.h"
#include <BulletDynamics/Dynamics/btRigidBody.h>

static constexpr btScalar Near = 0.02f;  // contacts are kept from this distance on
static constexpr btScalar Aside = 1e-4f; // that a corner may lie outside a triangle that it touches
static constexpr btScalar Flat = 1e-3f;  // edges that stick out by less are none

namespace {
// All in the space of the mesh.
class TriangleContacts : public btTriangleCallback {
public:
    TriangleContacts(const MeshShape& mesh, const btTransform& meshPose, const btConvexShape& shape,
                     const btTransform& shapePose, btScalar reach, bool isMeshFirst, btManifoldResult& result)
        : _mesh(mesh), _meshPose(meshPose), _shape(shape), _pose(meshPose.inverseTimes(shapePose)),
          _reach(reach), _isMeshFirst(isMeshFirst), _result(result) {}

    void Find() {
        btVector3 min, max, around(_reach, _reach, _reach);
        _shape.getAabb(_pose, min, max);
        _mesh.processAllTriangles(this, min - around, max + around);
    }

    void processTriangle(btVector3* corners, int, int index) override {
        _corners = corners;
        _index = index;
        _face = (corners[1] - corners[0]).cross(corners[2] - corners[0]).safeNormalize();
        btScalar lowest = _face.dot(Tip(-_face) - corners[0]),
                 middle = _face.dot(_pose.getOrigin() - corners[0]);
        // What has sunk in by less than three quarters is pushed out again, the rest comes from behind.
        if (lowest > _reach || middle < (lowest - middle) / 2) return;
        _highest = btMax(lowest, btScalar(0)) + Near; // ahead of time the lowest corners are enough
        FindEdges();
        if (!AddCorners()) AddEdge();
    }

private:
    // What lies beyond an edge.
    struct Edge {
        btVector3 from, outward; // from the triangle, in its plane
        btVector3 face;          // of the neighbour
        bool isRim, sticksOut;
    };

    btVector3 Tip(const btVector3& direction) const {
        return _pose * _shape.localGetSupportingVertex(direction * _pose.getBasis());
    }

    void FindEdges() {
        for (int i = 0; i < 3; i++) {
            const btVector3 &from = _corners[i], &to = _corners[(i + 1) % 3];
            Edge& edge = _edges[i];
            edge.from = from;
            edge.outward = (to - from).cross(_face).safeNormalize();
            btVector3 far;
            edge.isRim = !_mesh.FindFarCorner(_index, i, far);
            edge.sticksOut = !edge.isRim && _face.dot(far - from) < -Flat * (far - from).length();
            if (edge.sticksOut) edge.face = (from - to).cross(far - to).safeNormalize();
        }
    }

    void Add(const btVector3& onMesh, const btVector3& normal, btScalar distance) {
        btVector3 out = _meshPose.getBasis() * normal, at = _meshPose * onMesh;
        // The library wants the place on the second side, and the way from there to the first.
        if (_isMeshFirst)
            _result.addContactPoint(-out, at + out * distance, distance);
        else
            _result.addContactPoint(out, at, distance);
    }

    bool AddCorner(const btVector3& corner, btScalar rounding) {
        btScalar height = _face.dot(corner - _corners[0]), distance = height - rounding;
        if (distance > _highest) return false;
        for (const Edge& edge : _edges) {
            if (edge.outward.dot(corner - edge.from) > Aside) return false;
            // Where the ground falls off, the nearer side pushes.
            if (edge.sticksOut && edge.face.dot(corner - edge.from) > height) return false;
        }
        Add(corner - _face * height, _face, distance);
        return true;
    }

    // The corners of the shape that touch the open face. Round shapes are corners with a rounding.
    bool AddCorners() {
        bool found = false;
        switch (_shape.getShapeType()) {
        case SPHERE_SHAPE_PROXYTYPE:
            return AddCorner(_pose.getOrigin(), _shape.getMargin());
        case CAPSULE_SHAPE_PROXYTYPE: {
            const auto& capsule = static_cast<const btCapsuleShape&>(_shape);
            btVector3 end = _pose.getBasis().getColumn(capsule.getUpAxis()) * capsule.getHalfHeight();
            for (const btVector3& center : {_pose.getOrigin() + end, _pose.getOrigin() - end})
                found |= AddCorner(center, capsule.getRadius());
            return found;
        }
        default: {
            const auto& solid = static_cast<const btPolyhedralConvexShape&>(_shape);
            btScalar rounding = _shape.getShapeType() == BOX_SHAPE_PROXYTYPE ? 0 : _shape.getMargin();
            for (int i = 0; i < solid.getNumVertices(); i++) {
                btVector3 corner;
                solid.getVertex(i, corner);
                found |= AddCorner(_pose * corner, rounding);
            }
            return found;
        }
        }
    }

    // Edges and corners of the mesh that stick out can touch a side of the shape.
    void AddEdge() {
        bool canTouch = false;
        for (const Edge& edge : _edges) {
            if (!edge.isRim && edge.outward.dot(Tip(-edge.outward) - edge.from) > 0)
                return; // it is the neighbour's
            canTouch |= edge.isRim || edge.sticksOut;
        }
        if (!canTouch) return;
        btTriangleShape triangle(_corners[0], _corners[1], _corners[2]);
        triangle.setMargin(0);
        Gap gap = GapBetween(_shape, _pose, triangle, btTransform::getIdentity());
        if (gap.distance > _reach || gap.normal.dot(_face) <= 0) return;
        const Edge* nearest = nullptr;
        btScalar least = Near;
        for (const Edge& edge : _edges)
            if (btScalar distance = btFabs(edge.outward.dot(gap.point - edge.from)); distance < least) {
                least = distance;
                nearest = &edge;
            }
        if (!nearest || (!nearest->isRim && !nearest->sticksOut)) return;
        // It can push in any direction between the normals of both faces.
        if (nearest->sticksOut) {
            btVector3 across = _face.cross(nearest->face);
            if (_face.cross(gap.normal).dot(across) < 0) gap.normal = _face;
            if (gap.normal.cross(nearest->face).dot(across) < 0) gap.normal = nearest->face;
        }
        Add(gap.point, gap.normal, gap.distance);
    }

    const MeshShape& _mesh;
    const btTransform& _meshPose;
    const btConvexShape& _shape;
    const btTransform _pose;
    const btScalar _reach;
    const bool _isMeshFirst;
    btManifoldResult& _result;

    btScalar _highest = 0; // that a corner touches at
    const btVector3* _corners = nullptr;
    int _index = 0;
    btVector3 _face;
    Edge _edges[3];
};

struct Creator : btCollisionAlgorithmCreateFunc {
    explicit Creator(bool isMeshFirst) { m_swapped = isMeshFirst; }
    btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                   const btCollisionObjectWrapper* a,
                                                   const btCollisionObjectWrapper* b) override {
        void* memory = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(MeshContacts));
        return new (memory) MeshContacts(info, a, b, m_swapped);
    }
};
} // namespace

void MeshContacts::Register(btCollisionDispatcher& dispatcher) {
    static Creator meshSecond(false), meshFirst(true);
    for (int shape : {BOX_SHAPE_PROXYTYPE, SPHERE_SHAPE_PROXYTYPE, CAPSULE_SHAPE_PROXYTYPE,
                      CONVEX_HULL_SHAPE_PROXYTYPE}) {
        dispatcher.registerCollisionCreateFunc(shape, SCALED_TRIANGLE_MESH_SHAPE_PROXYTYPE, &meshSecond);
        dispatcher.registerCollisionCreateFunc(SCALED_TRIANGLE_MESH_SHAPE_PROXYTYPE, shape, &meshFirst);
    }
}

MeshContacts::MeshContacts(const btCollisionAlgorithmConstructionInfo& info,
                           const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                           bool isMeshFirst)
    : btCollisionAlgorithm(info), _manifold(info.m_manifold), _ownsManifold(!info.m_manifold),
      _isMeshFirst(isMeshFirst) {
    if (_ownsManifold)
        _manifold = m_dispatcher->getNewManifold(a->getCollisionObject(), b->getCollisionObject());
}

MeshContacts::~MeshContacts() {
    if (_ownsManifold) m_dispatcher->releaseManifold(_manifold);
}

void MeshContacts::processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                                    const btDispatcherInfo& info, btManifoldResult* result) {
    const btCollisionObjectWrapper &mesh = _isMeshFirst ? *a : *b, &other = _isMeshFirst ? *b : *a;
    // Contacts ahead of a moving body brake it so that it just arrives, instead of sinking in first.
    const btRigidBody* body = btRigidBody::upcast(other.getCollisionObject());
    btScalar way = body ? body->getLinearVelocity().length() * info.m_timeStep : 0;
    _manifold->setContactBreakingThreshold(Near + way);
    result->setPersistentManifold(_manifold);
    TriangleContacts(static_cast<const MeshShape&>(*mesh.getCollisionShape()), mesh.getWorldTransform(),
                     static_cast<const btConvexShape&>(*other.getCollisionShape()), other.getWorldTransform(),
                     Near + way, _isMeshFirst, *result)
        .Find();
    if (_ownsManifold) result->refreshContactPoints();
}
