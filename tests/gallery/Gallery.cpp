#include "gallery/Gallery.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/DecalRenderer.h"
#include "engine/graphics/InstancedRenderer.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/graphics/WaterRenderer.h"
#include "engine/math/Math.h"
#include "engine/recipes/Terrain.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"

// ---- What moves

// Flies in circles, flapping.
class CirclingGull : public Component {
    COMPONENT(CirclingGull, Component)
protected:
    void OnFrame() override {
        auto time = static_cast<float>(Time::Now()) + object.LocalScale().x * 20;
        float around = time * 14, flap = std::sin(time * 9) * 22 * Clamp01(std::sin(time * 0.7f) + 0.6f);
        Vec3 out = Quat::Euler(0, around, 0).Forward() * (12 + object.LocalScale().x * 4);
        object.SetPose(Vec3{-5, 11 + std::sin(time * 0.4f) * 2, -52} + out, Quat::Euler(0, around + 90, -22));
        for (const Ref<Object>& bone : Get<SkinnedMeshRenderer>()->Bones())
            if (bone->Name().starts_with("Wing"))
                bone->SetLocalRotation(Quat::Euler(0, 0, bone->Name().ends_with("_R") ? flap : -flap));
    }
};
FIELDS(CirclingGull)

// Lets the waves move, which the game does by the clock of its network.
class Tide : public Component {
    COMPONENT(Tide, Component)
protected:
    void OnLateFrame() override {
        static const ShaderProperty clock("_Fake_Time");
        Shader::Globals().Set(clock, static_cast<float>(Time::Now()));
    }
};
FIELDS(Tide)

// ---- What there is

static Object* Place(const char* model, Vec3 position, float turn = 0) {
    Object* object = Object::Create(model);
    object->SetPose(position, Quat::Euler(0, turn, 0));
    object->Add<MeshRenderer>()->SetMesh(Assets::Load<Mesh>(model));
    return object;
}

static ParticleSystem* Play(const char* plan, Vec3 position) {
    Object* object = Object::Create(plan);
    object->SetPose(position, Quat::Euler(-90, 0, 0));
    auto* particles = object->Add<ParticleSystem>();
    particles->SetPlan(Assets::Load<ParticlePlan>(plan));
    particles->Play();
    return particles;
}

static void LightFire(Vec3 place) {
    Play("Particles/Fire", place + Vec3{0, 0.15f, 0});
    Play("Particles/Smoke", place + Vec3{0, 0.9f, 0});
    Object* glow = Object::Create("Glow");
    glow->SetPosition(place + Vec3{0, 0.6f, 0});
    auto* lamp = glow->Add<Light>();
    lamp->SetKind(LightKind::Lamp);
    lamp->SetColor({1, 0.6f, 0.25f, 1});
    lamp->SetReach(2.5f);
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
        if (growth.model == "Models/CampFire")
            for (const Terrain::Pose& pose : growth.poses) LightFire(pose.position);
    }
}

static void BuildBeach(const Terrain& terrain) {
    auto onGround = [&](float x, float z) { return Vec3{x, terrain.Height(x, z), z}; };
    Place("Models/Crate", onGround(10.5f, -33), 20)->SetLayer(Layers::Find("OutlinedObject"));

    // One of each skin.
    static const ShaderProperty used("_Use_Skin"), offset("_Color_Offset"), cookness("_Cookness");
    for (int i = 0; i < 4; i++) {
        Object* tuna =
            Place("Models/Tuna", onGround(13 + static_cast<float>(i) * 1.1f, -34.5f) + Vec3{0, 0.3f, 0}, 60);
        auto* renderer = tuna->Get<MeshRenderer>();
        renderer->SetMaterial(Assets::Load<Material>("Materials/Item"));
        renderer->OwnMaterial().Set(cookness, static_cast<float>(i) * 0.6f);
        if (i != 3) continue;
        renderer->OwnMaterial().Set(cookness, 0.0f);
        renderer->OwnMaterial().Set(used, 1.0f);
        renderer->OwnMaterial().Set(offset, Vec2{0.4f, 0});
        renderer->OwnMaterial().keywords.Set("_SKIN_AFFECTS_EVERYTHING", true);
    }

    for (int i = 0; i < 6; i++) {
        Object* crab = Object::Create("Crab");
        crab->SetPose(onGround(9 + static_cast<float>(i % 3) * 0.9f, -37 + static_cast<float>(i / 3) * 0.8f),
                      Quat::Euler(0, static_cast<float>(i) * 77, 0));
        auto* renderer = crab->Add<SkinnedMeshRenderer>();
        renderer->SetMesh(Assets::Load<Mesh>("Models/Crab"));
    }
    for (int i = 0; i < 7; i++) {
        Object* gull = Object::Create("Gull");
        gull->SetLocalScale(Vec3::One * (1 + static_cast<float>(i) * 0.13f));
        auto* renderer = gull->Add<SkinnedMeshRenderer>();
        renderer->SetMesh(Assets::Load<Mesh>("Models/Gull"));
        gull->Add<CirclingGull>();
    }

    auto* line = Object::Create("Line")->Add<LineRenderer>();
    line->SetWidth(0.03f);
    line->SetPoints({{1.2f, 2.2f, -58}, {3, 2.4f, -61}, {5, 1.5f, -64}, {6, 0, -66}});
    Object* mark = Object::Create("Mark");
    mark->SetPose(onGround(11.5f, -35) + Vec3{0, 0.03f, 0}, Quat::Euler(-90, 0, 0));
    mark->Add<DecalRenderer>()->OwnMaterial().Set(ShaderProperty("_BaseColor"),
                                                  Color{0.7f, 0.15f, 0.18f, 0.6f});
}

void Gallery::Build() {
    auto* sun = Object::Create("Sun")->Add<Light>();
    sun->object.SetRotation(Quat::Euler(38, -35, 0));
    if (auto* terrain = Assets::Load<Terrain>("Terrain/Island1")) {
        BuildIsland(*terrain);
        BuildBeach(*terrain);
    }
    Object::Create("Tide")->Add<Tide>();
    for (int i = 0; i < 9; i++) {
        Object* tile = Object::Create("Water");
        tile->SetPosition({static_cast<float>(i % 3 - 1) * 200, 0, static_cast<float>(i / 3 - 1) * 200});
        tile->SetLocalScale(Vec3{4, 1, 4});
        tile->Add<WaterRenderer>();
    }
    Place("Models/Boat", {0, 0, -60}, 30);
    Play("Particles/WaterSplash", {6, 0, -66});
    Object::Create("Camera")->Add<Camera>();
    LookFrom(0);
}

void Gallery::LookFrom(int view) {
    static constexpr struct {
        Vec3 from, to;
    } views[Views] = {{{0, 14, -110}, {0, 4, 0}},      {{30, 3, -75}, {0, 4, -30}},
                      {{-10, 5, -60}, {-10, 2, 20}},   {{90, 45, 90}, {0, 0, 0}},
                      {{-30, 3, -52}, {20, 22, -110}}, {{10, 4.1f, -40}, {13, 2.7f, -28}}};
    Camera::Main()->object.SetPose(views[view].from, Quat::Look(views[view].to - views[view].from));
}
