#include "world/IslandGround.h"
#include "engine/physics/Collider.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/Terrain.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Time.h"
#include <algorithm>
#include <span>

FIELDS(IslandGround, _terrain)

static constexpr size_t TrianglesPerFrame = 8000;

using Shape = std::shared_ptr<const MeshData>;

// Leaves out the parts that move in the wind, so that nobody gets stuck in leaves or nets.
static Shape FirmPart(const Mesh& mesh) {
    const MeshData& whole = mesh.Data();
    auto firm = std::make_shared<MeshData>();
    for (size_t i = 0; i + 2 < whole.indices.size(); i += 3) {
        auto corners = std::span(whole.indices).subspan(i, 3);
        auto sways = [&](uint32_t corner) { return whole.vertices[corner].uv.y > 0; };
        if (std::ranges::none_of(corners, sways))
            firm->indices.insert(firm->indices.end(), corners.begin(), corners.end());
    }
    if (firm->indices.size() == whole.indices.size()) return mesh.Shared();
    firm->vertices = whole.vertices;
    return firm;
}

static void AddSurface(Object& parent, std::string name, const Terrain::Pose& pose, const Shape& shape,
                       int layer) {
    Object* surface = Object::Create(std::move(name), &parent);
    surface->SetTag("Level");
    surface->SetLayer(layer);
    surface->SetLocalPose(pose.position, pose.rotation);
    surface->SetLocalScale(Vec3::One * pose.scale);
    surface->Add<MeshCollider>()->SetMesh(shape);
}

Routine IslandGround::Build() {
    static const int level = Layers::Find("Level"), noDecorations = Layers::Find("DecorationBlock");
    size_t triangles = 0;
    for (const auto& chunk : _terrain->Chunks()) {
        AddSurface(object, "Ground", {}, chunk->Shared(), level);
        triangles += chunk->Data().indices.size() / 3;
        if (triangles < TrianglesPerFrame || Time::IsSteady()) continue;
        triangles = 0;
        co_await NextFrame{};
    }
    for (const Terrain::Growth& growth : _terrain->Growths()) {
        if (!growth.isSolid || !growth.mesh) continue;
        Shape shape = FirmPart(*growth.mesh);
        if (shape->indices.empty()) continue;
        for (const Terrain::Pose& pose : growth.poses)
            for (int layer : {level, noDecorations})
                AddSurface(object, std::string(growth.mesh->Name()), pose, shape, layer);
    }
    IsBuilding = false;
}
