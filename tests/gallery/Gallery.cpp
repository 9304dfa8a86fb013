#include "gallery/Gallery.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/InstancedRenderer.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/WaterRenderer.h"
#include "engine/recipes/Terrain.h"
#include "engine/scene/Scene.h"

static Object* Place(const char* model, Vec3 position, float turn = 0) {
    Object* object = Object::Create(model);
    object->SetPose(position, Quat::Euler(0, turn, 0));
    object->Add<MeshRenderer>()->SetMesh(Assets::Load<Mesh>(model));
    return object;
}

static void BuildIsland(const Terrain& terrain) {
    for (const auto& chunk : terrain.Chunks()) {
        auto* ground = Object::Create("Ground")->Add<MeshRenderer>();
        ground->SetMesh(chunk.get());
        ground->SetCastsShadow(false);
    }
    for (const Terrain::Growth& growth : terrain.Growths()) {
        auto* plants = Object::Create(growth.model)->Add<InstancedRenderer>();
        plants->SetMesh(growth.mesh);
        std::vector<Mat4> poses;
        for (const Terrain::Pose& pose : growth.poses)
            poses.push_back(Mat4::Pose(pose.position, pose.rotation, Vec3::One * pose.scale));
        plants->SetPoses(std::move(poses));
    }
}

void Gallery::Build() {
    auto* sun = Object::Create("Sun")->Add<Light>();
    sun->object.SetRotation(Quat::Euler(38, -35, 0));
    if (auto* terrain = Assets::Load<Terrain>("Terrain/Island1")) BuildIsland(*terrain);
    for (int i = 0; i < 9; i++) {
        Object* tile = Object::Create("Water");
        tile->SetPosition({static_cast<float>(i % 3 - 1) * 200, 0, static_cast<float>(i / 3 - 1) * 200});
        tile->SetLocalScale(Vec3{4, 1, 4});
        tile->Add<WaterRenderer>();
    }
    Place("Models/Boat", {0, 0, -60}, 30);
    Place("Models/Crate", {-8, 2.2f, -38}, 20)->SetLayer(Layers::Find("OutlinedObject"));
    Object::Create("Camera")->Add<Camera>();
    LookFrom(0);
}

void Gallery::LookFrom(int view) {
    static constexpr struct {
        Vec3 from, to;
    } views[Views] = {{{0, 14, -110}, {0, 4, 0}},
                      {{30, 3, -75}, {0, 4, -30}},
                      {{-10, 5, -60}, {-10, 2, 20}},
                      {{90, 45, 90}, {0, 0, 0}},
                      {{-30, 3, -52}, {20, 22, -110}}};
    Camera::Main()->object.SetPose(views[view].from, Quat::Look(views[view].to - views[view].from));
}
