#include "engine/physics/MeshShape.h"
#include "engine/media/MeshData.h"
#include "engine/physics/PhysicsState.h"
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <map>
#include <unordered_map>

static constexpr float HullRounding = 0.01f;
static constexpr btScalar AtEdge = 0.02f;     // contacts farther from all edges lie on the face
static constexpr btScalar Straight = 0.9999f; // cosine of an angle that makes no difference

// ---- What all shapes of a mesh share

struct MeshSurface {
    explicit MeshSurface(std::shared_ptr<const MeshData> data);
    static std::shared_ptr<MeshSurface> Of(const std::shared_ptr<const MeshData>& mesh);
    void FindNeighbours();

    const std::shared_ptr<const MeshData> mesh;
    btTriangleIndexVertexArray triangles;
    btBvhTriangleMeshShape shape;
    // For each edge the far corner of the triangle beyond it, or -1.
    std::vector<std::array<int, 3>> neighbours;
};

MeshSurface::MeshSurface(std::shared_ptr<const MeshData> data)
    : mesh(std::move(data)),
      triangles(static_cast<int>(mesh->indices.size() / 3),
                const_cast<int*>(reinterpret_cast<const int*>(mesh->indices.data())), 3 * sizeof(int),
                static_cast<int>(mesh->vertices.size()), const_cast<float*>(&mesh->vertices[0].position.x),
                sizeof(MeshData::Vertex)),
      shape(&triangles, true), neighbours(mesh->indices.size() / 3, {-1, -1, -1}) {
    FindNeighbours();
}

std::shared_ptr<MeshSurface> MeshSurface::Of(const std::shared_ptr<const MeshData>& mesh) {
    // For the whole process, like the assets that meshes come from.
    static std::map<const MeshData*, std::weak_ptr<MeshSurface>> known;
    std::weak_ptr<MeshSurface>& entry = known[mesh.get()];
    std::shared_ptr<MeshSurface> surface = entry.lock();
    if (!surface) entry = surface = std::make_shared<MeshSurface>(mesh);
    return surface;
}

void MeshSurface::FindNeighbours() {
    // Vertices that differ in their colour or normal alone are one corner.
    auto hash = [](const Vec3& v) {
        return std::hash<float>()(v.x) * 73856093 ^ std::hash<float>()(v.y) * 19349663 ^
               std::hash<float>()(v.z) * 83492791;
    };
    std::unordered_map<Vec3, uint64_t, decltype(hash)> corners(mesh->vertices.size(), hash);
    std::vector<uint64_t> cornerOf;
    for (const MeshData::Vertex& vertex : mesh->vertices)
        cornerOf.push_back(corners.emplace(vertex.position, corners.size()).first->second);
    std::unordered_map<uint64_t, std::pair<size_t, int>> edges(mesh->indices.size());
    for (size_t triangle = 0; triangle < neighbours.size(); triangle++) {
        const uint32_t* index = &mesh->indices[triangle * 3];
        for (int i = 0; i < 3; i++) {
            uint64_t from = cornerOf[index[i]], to = cornerOf[index[(i + 1) % 3]];
            edges[from << 32 | to] = {triangle, i};
            auto other = edges.find(to << 32 | from);
            if (other == edges.end()) continue;
            auto [otherTriangle, otherEdge] = other->second;
            neighbours[triangle][i] =
                static_cast<int>(mesh->indices[otherTriangle * 3 + (otherEdge + 2) % 3]);
            neighbours[otherTriangle][otherEdge] = static_cast<int>(index[(i + 2) % 3]);
        }
    }
}

// ---- Shapes

MeshShape::MeshShape(const std::shared_ptr<const MeshData>& mesh, const btVector3& scale)
    : MeshShape(MeshSurface::Of(mesh), scale) {}

MeshShape::MeshShape(std::shared_ptr<MeshSurface> surface, const btVector3& scale)
    : btScaledBvhTriangleMeshShape(&surface->shape, scale), _surface(std::move(surface)) {}

void MeshShape::ProcessScaled(btTriangleCallback* callback, const btVector3& min,
                              const btVector3& max) const {
    if (getLocalScaling() == btVector3(1, 1, 1))
        return getChildShape()->processAllTriangles(callback, min, max);
    btScaledBvhTriangleMeshShape::processAllTriangles(callback, min, max);
}

void MeshShape::processAllTriangles(btTriangleCallback* callback, const btVector3& min,
                                    const btVector3& max) const {
    if (getUserIndex() < 0) return ProcessScaled(callback, min, max);
    struct Relay : btTriangleCallback {
        Relay(btTriangleCallback* callback, int part) : callback(callback), part(part) {}
        void processTriangle(btVector3* corners, int, int index) override {
            callback->processTriangle(corners, part, index);
        }
        btTriangleCallback* callback;
        int part;
    } relay(callback, getUserIndex());
    ProcessScaled(&relay, min, max);
}

std::unique_ptr<btConvexHullShape> MakeHull(const MeshData& mesh, const btVector3& scale) {
    auto hull = std::make_unique<btConvexHullShape>();
    for (const MeshData::Vertex& vertex : mesh.vertices)
        hull->addPoint(ToBullet(vertex.position) * scale, false);
    hull->optimizeConvexHull();
    hull->setMargin(HullRounding);
    hull->recalcLocalAabb();
    return hull;
}

// ---- Seams

// The edge that a point lies at, or -1 on the open face.
static int EdgeAt(const btVector3* corners, const btVector3& face, const btVector3& point) {
    int edge = -1;
    btScalar nearest = AtEdge;
    for (int i = 0; i < 3; i++) {
        btVector3 along = (corners[(i + 1) % 3] - corners[i]).normalized();
        btScalar distance = btFabs(along.cross(face).dot(point - corners[i]));
        if (distance >= nearest) continue;
        nearest = distance;
        edge = i;
    }
    return edge;
}

// An edge that sticks out may push in any direction between the normals of its faces, everything else only straight
// off the face.
btVector3 MeshShape::SmoothNormal(int triangle, const btVector3* corners, const btVector3& face,
                                  const btVector3& at, const btVector3& normal) const {
    int edge = EdgeAt(corners, face, at);
    if (edge < 0) return face;
    int farCorner = _surface->neighbours[triangle][edge];
    if (farCorner < 0) return normal; // the rim of the mesh
    const btVector3 &from = corners[edge], &to = corners[(edge + 1) % 3];
    btVector3 beyond = ToBullet(_surface->mesh->vertices[farCorner].position) * getLocalScaling() - to;
    btVector3 otherFace = (from - to).cross(beyond).safeNormalize();
    if (face.dot(beyond) >= 0 || face.dot(otherFace) > Straight) return face;
    btVector3 across = face.cross(otherFace);
    if (face.cross(normal).dot(across) <= 0) return face;
    return normal.cross(otherFace).dot(across) <= 0 ? otherFace : normal;
}

bool MeshShape::SmoothContact(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int aTriangle,
                              const btCollisionObjectWrapper* b, int, int bTriangle) {
    bool isA = a->getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE;
    const btCollisionObjectWrapper& side = isA ? *a : *b;
    if (side.getCollisionShape()->getShapeType() != TRIANGLE_SHAPE_PROXYTYPE) return false;
    const btVector3* corners = static_cast<const btTriangleShape*>(side.getCollisionShape())->m_vertices1;
    const btTransform& pose = side.getWorldTransform();
    btScalar sign = isA ? -1 : 1; // the library's normal leads from b to a
    btVector3 normal = point.m_normalWorldOnB * pose.getBasis() * sign;
    btVector3 face = (corners[1] - corners[0]).cross(corners[2] - corners[0]);
    btScalar upright = face.dot(normal);
    // Most are straight off the face already; those from behind are none of ours.
    if (upright <= 0 || upright * upright > Straight * Straight * face.length2()) return false;
    const auto& mesh = *static_cast<const MeshShape*>(side.m_parent->getCollisionShape());
    btVector3 at = pose.invXform(isA ? point.getPositionWorldOnA() : point.getPositionWorldOnB());
    btVector3 smooth = mesh.SmoothNormal(isA ? aTriangle : bTriangle, corners, face.normalized(), at, normal);
    point.m_normalWorldOnB = pose.getBasis() * smooth * sign;
    return true;
}
