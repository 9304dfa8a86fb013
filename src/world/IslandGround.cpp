#include "world/IslandGround.h"
#include "engine/physics/Collider.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/Terrain.h"
#include "engine/scene/Layers.h"

FIELDS(IslandGround, _terrain)

static void AddSurface(Object& parent, std::string name, const Terrain::Pose& pose,
                       std::shared_ptr<const MeshData> mesh) {
    Object* surface = Object::Create(std::move(name), &parent);
    surface->SetTag("Level");
    surface->SetLayer(parent.Layer());
    surface->SetLocalPose(pose.position, pose.rotation);
    surface->SetLocalScale(Vec3::One * pose.scale);
    surface->Add<MeshCollider>()->SetMesh(std::move(mesh));
}

void IslandGround::OnCreate() {
    if (!_terrain) return;
    for (const auto& chunk : _terrain->Chunks()) AddSurface(object, "Ground", {}, chunk->Shared());
    for (const Terrain::Growth& growth : _terrain->Growths())
        if (growth.isSolid && growth.mesh)
            for (const Terrain::Pose& pose : growth.poses)
                AddSurface(object, std::string(growth.mesh->Name()), pose, growth.mesh->Shared());
}
