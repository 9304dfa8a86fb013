#include "engine/physics/MeshShape.h"
#include "engine/media/MeshData.h"
#include "engine/physics/PhysicsState.h"
#include <LinearMath/btConvexHullComputer.h>
#include <map>
#include <mutex>
#include <unordered_map>

static constexpr btScalar HullRounding = 0.01f, LeastRounding = 0.002f;

// ---- What all shapes of a mesh share

struct MeshSurface {
    explicit MeshSurface(std::shared_ptr<const MeshData> data);
    static std::shared_ptr<MeshSurface> Of(const std::shared_ptr<const MeshData>& mesh);
    void FindNeighbours();

    const std::shared_ptr<const MeshData> mesh;
    btTriangleIndexVertexArray triangles;
    btBvhTriangleMeshShape shape;
    // For each edge the vertex that FindFarCorner finds, or -1.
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
    // Kept for the whole process, like the assets that meshes come from.
    static std::map<const MeshData*, std::weak_ptr<MeshSurface>> known;
    static std::mutex mutex;
    {
        std::lock_guard lock(mutex);
        if (auto surface = known[mesh.get()].lock()) return surface;
    }
    auto surface = std::make_shared<MeshSurface>(mesh); // takes long, so other threads don't wait for it
    std::lock_guard lock(mutex);
    known[mesh.get()] = surface;
    return surface;
}

void MeshSurface::FindNeighbours() {
    // Vertices at the same place are one corner, whatever their colours and normals.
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

void MeshShape::processAllTriangles(btTriangleCallback* callback, const btVector3& min,
                                    const btVector3& max) const {
    if (getLocalScaling() == btVector3(1, 1, 1))
        return getChildShape()->processAllTriangles(callback, min, max);
    btScaledBvhTriangleMeshShape::processAllTriangles(callback, min, max);
}

std::shared_ptr<const void> MeshShape::Prepare(const std::shared_ptr<const MeshData>& mesh) {
    return MeshSurface::Of(mesh);
}

bool MeshShape::FindFarCorner(int triangle, int edge, btVector3& corner) const {
    int vertex = _surface->neighbours[triangle][edge];
    if (vertex >= 0) corner = ToBullet(_surface->mesh->vertices[vertex].position) * getLocalScaling();
    return vertex >= 0;
}

// ---- Hulls

namespace {
struct Hull {
    std::weak_ptr<const MeshData> mesh;
    btVector3 scale;
    std::vector<btVector3> corners;
    btScalar rounding = 0;
};
} // namespace

// Hulls are kept for the whole process too. For each mesh only the last scale is kept: most objects with the same mesh
// have the same scale.
static const Hull& HullOf(const std::shared_ptr<const MeshData>& mesh, const btVector3& scale) {
    static std::map<const MeshData*, Hull> known;
    Hull& hull = known[mesh.get()];
    if (hull.mesh.lock() == mesh && hull.scale == scale) return hull;
    std::vector<btVector3> points;
    Vec3 middle = mesh->GetBounds().Center();
    for (const MeshData::Vertex& vertex : mesh->vertices)
        points.push_back(ToBullet(vertex.position - middle) * scale);
    // Bullet adds a rounding around every hull, so the hull is made smaller by as much.
    btConvexHullComputer computer;
    btScalar shrunk =
        computer.compute(points[0], sizeof(btVector3), static_cast<int>(points.size()), HullRounding, 0.5f);
    hull = {mesh, scale, {}, btMax(shrunk, LeastRounding)};
    for (int i = 0; i < computer.vertices.size(); i++) hull.corners.push_back(computer.vertices[i]);
    return hull;
}

std::unique_ptr<btConvexHullShape> MakeHull(const std::shared_ptr<const MeshData>& mesh,
                                            const btVector3& scale) {
    const Hull& hull = HullOf(mesh, scale);
    auto shape = std::make_unique<btConvexHullShape>(hull.corners[0], static_cast<int>(hull.corners.size()));
    shape->setMargin(hull.rounding);
    shape->recalcLocalAabb();
    return shape;
}
