#include "Stage.h"
#include "engine/core/Log.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include <SDL_hints.h>

TEST(HeadlessTest, WithoutADeviceTheGameGoesOn) {
    World world;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    LogCapture log;
    EXPECT_FALSE(Window::Open("", 64, 64));
    EXPECT_TRUE(log.Contains("OpenGL ES 3")) << log.Text();
    auto* camera = Object::Create("camera")->Add<Camera>();
    Object::Create("box")->Add<MeshRenderer>()->SetMesh(std::make_shared<Mesh>(BoxMesh(Color::White)));
    FrameLoop::Run(0.02f);
    EXPECT_TRUE(TakeScreenshot().pixels.empty());
    EXPECT_EQ(Camera::Main(), camera);
    // Materials know what their shader reads all the same.
    EXPECT_TRUE(Material::Default().Has(ShaderProperty("_BaseColor")));
    EXPECT_FALSE(Material::Default().Has(ShaderProperty("_Nothing")));
    EXPECT_EQ(Material::Default().Get(ShaderProperty("_BaseColor")), (Vec4{1, 1, 1, 1}));
}

TEST(HeadlessTest, PixelsAndPlacesBelongTogether) {
    World world;
    auto* camera = Object::Create("camera")->Add<Camera>();
    camera->object.SetPose({5, 2, -3}, Quat::Euler(10, 40, 0));
    for (float flat : {0.0f, 4.0f}) {
        camera->SetFlat(flat);
        Vec3 from, direction, place = camera->object.ToWorld({1, 0.5f, 7});
        Vec3 pixel = camera->ToScreen(place);
        EXPECT_NEAR(pixel.z, 7, 1e-4f);
        EXPECT_GT(pixel.x, static_cast<float>(Window::Width()) / 2);
        EXPECT_GT(pixel.y, static_cast<float>(Window::Height()) / 2);
        camera->PixelRay({pixel.x, pixel.y}, from, direction);
        EXPECT_NEAR(Cross(place - from, direction).Length(), 0, 1e-3f);
    }
    EXPECT_LT(camera->ToScreen(camera->object.ToWorld({1, 0, -7})).z, 0);
}

TEST(ParticleTest, AreMadeHitThingsAndEnd) {
    World world;
    Object* floor = Object::Create("floor");
    floor->Add<BoxCollider>()->SetSize({10, 1, 10});
    ParticlePlan plan;
    plan.duration = 0.5f;
    plan.rate = 20;
    plan.bursts = {{0, 5}, {0.3f, 3}};
    plan.life = {1, 1};
    plan.speed = {0, 0};
    plan.gravity = 1;
    plan.collides = LayerMask::All;
    auto* parent = Object::Create("effect");
    auto* system = Object::Create("drops", parent)->Add<ParticleSystem>();
    parent->Add<ParticleSystem>();
    parent->SetPosition({0, 2, 0});
    system->SetPlan(&plan);
    int hits = 0;
    system->OnHit.Add(system, [&](Object& object, Vec3 place, Vec3 velocity) {
        hits++;
        EXPECT_EQ(&object, floor);
        EXPECT_NEAR(place.y, 0.5f, 0.01f);
        EXPECT_LT(velocity.y, -4);
        system->Clear(); // may change what is being walked over
    });
    EXPECT_FALSE(system->IsPlaying());
    parent->Get<ParticleSystem>()->Play(); // with everything below it
    auto pass = [](float seconds) {
        for (float t = 0; t < seconds - 0.001f; t += 0.02f) FrameLoop::Run(0.02f);
    };
    pass(0.4f);
    EXPECT_FALSE(system->WorldBounds().IsEmpty());
    EXPECT_EQ(hits, 0);
    EXPECT_TRUE(system->IsPlaying());
    pass(0.3f);
    EXPECT_GT(hits, 0);
    pass(1.2f);
    EXPECT_FALSE(system->IsPlaying());
}
