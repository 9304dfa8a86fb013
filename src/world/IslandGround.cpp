#include "world/IslandGround.h"
#include "engine/physics/Collider.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/Terrain.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Time.h"

FIELDS(IslandGround, _terrain)

static constexpr size_t TrianglesPerFrame = 8000;

static void AddSurface(Object& parent, std::string name, const Terrain::Pose& pose, const Mesh& mesh,
                       int layer) {
    Object* surface = Object::Create(std::move(name), &parent);
    surface->SetTag("Level");
    surface->SetLayer(layer);
    surface->SetLocalPose(pose.position, pose.rotation);
    surface->SetLocalScale(Vec3::One * pose.scale);
    surface->Add<MeshCollider>()->SetMesh(mesh.Shared());
}

Routine IslandGround::Build() {
    static const int level = Layers::Find("Level"), noDecorations = Layers::Find("DecorationBlock");
    size_t triangles = 0;
    for (const auto& chunk : _terrain->Chunks()) {
        AddSurface(object, "Ground", {}, *chunk, level);
        triangles += chunk->Data().indices.size() / 3;
        if (triangles < TrianglesPerFrame || Time::IsSteady()) continue;
        triangles = 0;
        co_await NextFrame{};
    }
    for (const Terrain::Growth& growth : _terrain->Growths())
        if (growth.isSolid && growth.mesh)
            for (const Terrain::Pose& pose : growth.poses)
                for (int layer : {level, noDecorations})
                    AddSurface(object, std::string(growth.mesh->Name()), pose, *growth.mesh, layer);
    IsBuilding = false;
}
