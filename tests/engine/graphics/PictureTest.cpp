#include "Stage.h"
#include "engine/core/Log.h"
#include "engine/graphics/InstancedRenderer.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/WaterRenderer.h"
#include "engine/math/Math.h"

static constexpr Color Red{1, 0, 0, 1}, Blue{0, 0, 1, 1}, Gray{0.5f, 0.5f, 0.5f, 1};

static bool IsReddish(Pixel p) { return p.r > 2 * p.b + 20; }
static bool IsBluish(Pixel p) { return p.b > 2 * p.r + 20; }
static int Count(const Image& image, bool (*is)(Pixel)) {
    return static_cast<int>(std::count_if(image.pixels.begin(), image.pixels.end(), is));
}

class PictureTest : public Stage {};

TEST_F(PictureTest, WhatIsNearerHidesTheRest) {
    PutBox(Blue, {0, 0, 8}, {6, 6, 1});
    MeshRenderer& near = PutBox(Red, {0, 0, 4});
    Image image = Draw();
    EXPECT_TRUE(IsReddish(Middle(image)));
    EXPECT_TRUE(IsBluish(image.At(Size / 2 + 20, Size / 2)));
    EXPECT_EQ(image.At(1, 1), (Pixel{0, 0, 0, 255}));

    near.object.SetLayer(Layers::Find("UI"));
    camera->SetLayers({~(1u << Layers::Find("UI"))});
    EXPECT_TRUE(IsBluish(DrawMiddle())) << "the camera doesn't see that layer";
}

TEST_F(PictureTest, ValuesOfOneRendererLeaveOthersAlone) {
    static const ShaderProperty color("_BaseColor");
    MeshRenderer& left = PutBox(Color::White, {-1, 0, 4});
    MeshRenderer& right = PutBox(Color::White, {1, 0, 4});
    auto look = [&](auto is) {
        Image image = Draw();
        return std::pair(is(image.At(Size / 4, Size / 2)), is(image.At(Size * 3 / 4, Size / 2)));
    };
    left.Values().Set(color, Red);
    EXPECT_EQ(look(IsReddish), std::pair(true, false));
    left.Values().Clear();
    right.OwnMaterial().Set(color, Blue);
    EXPECT_EQ(look(IsBluish), std::pair(false, true));
    EXPECT_NE(left.GetMaterial(), right.GetMaterial());
    Shader::Globals().Set(color, Red); // for whoever has no value of its own
    EXPECT_EQ(look(IsReddish), std::pair(true, false));
}

TEST_F(PictureTest, FogHidesWhatIsFarAway) {
    Environment::Now->fogDensity = 0.05f;
    Environment::Now->fogColor = Blue;
    MeshRenderer& box = PutBox(Red, {0, 0, 3});
    EXPECT_TRUE(IsReddish(DrawMiddle()));
    box.object.SetPosition({0, 0, 150});
    box.object.SetLocalScale(Vec3::One * 50);
    EXPECT_TRUE(IsBluish(DrawMiddle()));
    camera->SetFog(false);
    EXPECT_TRUE(IsReddish(DrawMiddle()));
}

TEST_F(PictureTest, ThingsThrowShadows) {
    camera->object.SetPose({0, 8, 0}, Quat::Euler(90, 0, 0));
    PutBox(Gray, {}, {20, 1, 20});
    PutBox(Gray, {0, 3, -1.5f}); // beside the line of sight, between the sun and the middle
    auto brightness = [&](ShadowKind kind) {
        GraphicsSettings::Now->shadows = kind;
        return int{DrawMiddle().g};
    };
    int lit = brightness(ShadowKind::Off);
    EXPECT_LT(brightness(ShadowKind::Hard), lit * 3 / 4);
    EXPECT_LT(brightness(ShadowKind::Soft), lit * 3 / 4);
    GraphicsSettings::Now->shadowCascades = 1;
    EXPECT_LT(brightness(ShadowKind::Soft), lit * 3 / 4);
}

TEST_F(PictureTest, OutlinesSurroundThingsOfTheirLayer) {
    auto isBright = [](Pixel p) { return p.r > 240 && p.g > 220; };
    MeshRenderer& box = PutBox(Blue, {0, 0, 4});
    EXPECT_EQ(Count(Draw(), isBright), 0);
    box.object.SetLayer(Layers::Find("OutlinedObject"));
    Image image = Draw();
    EXPECT_GT(Count(image, isBright), 40);
    EXPECT_TRUE(IsBluish(Middle(image)));
    PutBox(Gray, {0, 0, 2}, {4, 4, 0.1f});
    EXPECT_EQ(Count(Draw(), isBright), 0) << "it is hidden";
}

TEST_F(PictureTest, TargetsShowTheirThingAlone) {
    Environment::Now->fogDensity = 0.5f;
    sun->SetEnabled(false);
    Image images[2];
    Vec3 places[] = {{50, 0, 0}, {20000, 20000, 20000}};
    for (int i = 0; i < 2; i++) {
        PutBox(Red, places[i]).object.SetRotation(Quat::Euler(20, 30, 0));
        Object* studio = Object::Create("studio");
        studio->SetPosition(places[i] - Vec3{0, 0, 10});
        auto* light = studio->Add<Light>();
        light->SetEnabled(false);
        auto* icons = studio->Add<Camera>();
        icons->SetEnabled(false);
        icons->SetFlat(1);
        icons->SetFog(false);
        icons->SetLight(light);
        icons->SetClear(ClearKind::Color, Color::Clear);
        icons->SetTarget(std::make_shared<Texture>(64, 64));
        icons->Draw();
        images[i] = ReadPixels(*icons->Target());
    }
    EXPECT_EQ(images[0].At(2, 2).a, 0);
    EXPECT_EQ(Middle(images[0]).a, 255);
    EXPECT_TRUE(IsReddish(Middle(images[0])));
    int different = 0;
    for (size_t i = 0; i < images[0].pixels.size(); i++)
        different += std::abs(images[0].pixels[i].a - images[1].pixels[i].a) > 80;
    EXPECT_LT(different, 8) << "far from the origin it must look the same";
}

TEST_F(PictureTest, ManyPosesAndBonesShowWhereTheyAre) {
    Mesh mesh(BoxMesh(Red));
    auto* many = Object::Create("many")->Add<InstancedRenderer>();
    many->SetMesh(&mesh);
    for (float x : {-1.5f, 1.5f}) many->Add(Mat4::Pose({x, 0, 5}, Quat::Identity, Vec3::One));
    Image image = Draw();
    EXPECT_TRUE(IsReddish(image.At(Size / 4, Size / 2)) && IsReddish(image.At(Size * 3 / 4, Size / 2)));
    EXPECT_FALSE(IsReddish(Middle(image)));
    many->SetPoses({});

    MeshData bent = BoxMesh(Blue);
    bent.bones = {{"Root", -1, {}, {}}, {"Tip", 0, {0, 0.2f, 0}, {}}};
    for (MeshData::Vertex& vertex : bent.vertices) vertex.bones[0] = 1;
    auto* skinned = Object::Create("skinned")->Add<SkinnedMeshRenderer>();
    skinned->SetMesh(std::make_shared<Mesh>(std::move(bent)));
    skinned->object.SetPosition({0, 0, 5});
    EXPECT_TRUE(IsBluish(DrawMiddle()));
    skinned->object.Find("Root/Tip")->SetLocalPosition({1.5f, 0.2f, 0});
    image = Draw();
    EXPECT_FALSE(IsBluish(Middle(image)));
    EXPECT_TRUE(IsBluish(image.At(Size * 3 / 4, Size / 2)));
}

// Game code floats things on the same waves.
TEST_F(PictureTest, WaterIsAsHighAsItsFormulaSays) {
    static constexpr float Scale = 100, Frequency = 0.2f, Speed = 2, Now = 1.3f;
    static const ShaderProperty frequency("_Wave_Frequency_2"), speed("_Gradient_Speed_2"),
        direction("_Wave_Direction_2"), clock("_Fake_Time"), offset("_Wave_Offset"),
        first("_Wave_Direction_1"), still("_Gradient_Speed_1"), murkiness("_Murkiness");
    Environment::Now->hasSea = false;
    Object* sea = Object::Create("water");
    sea->SetLocalScale(Vec3::One * Scale);
    auto* water = sea->Add<WaterRenderer>();
    Material& material = water->OwnMaterial();
    material.Set(frequency, Frequency);
    material.Set(speed, Speed);
    material.Set(direction, Vec3{3, 0, 0});
    material.Set(first, Vec3{});
    material.Set(still, 0.0f);
    material.Set(clock, Now);
    material.Set(offset, 0.2f);
    material.Set(murkiness, 1000.0f);
    // Seen from above, the water hides a plane wherever it is higher.
    static constexpr float Height = 0.5f;
    PutBox(Red, {0, Height - 0.5f, 0}, {80, 1, 80});
    camera->object.SetPose({0, 200, 0}, Quat::Euler(90, 0, 0));
    camera->SetFov(2 * std::atan(25 / 200.0f) * RadToDeg);
    Image image = Draw();
    for (int x = 0; x < Size; x++) {
        float at = (static_cast<float>(x) + 0.5f) * 50 / Size - 25;
        float height = 0.02f * std::sin(at * Frequency + (Now + 0.2f) * Speed) * Scale;
        if (std::abs(height - Height) < 0.2f) continue;
        EXPECT_EQ(IsReddish(image.At(x, Size / 2)), height < Height) << "at " << at << ", height " << height;
    }
}

TEST_F(PictureTest, LosesNothingWithTheDevice) {
    PutBox(Red, {0, 0, 4});
    Image before = Draw();
    Window::Close();
    EXPECT_TRUE(Draw().pixels.empty());
    ASSERT_TRUE(Window::OpenHidden(Size, Size));
    EXPECT_EQ(Draw().pixels, before.pixels);
    Window::Resize(Size * 2, Size);
    EXPECT_EQ(Draw().width, Size * 2);
}

// A mistake would only be seen by whoever meets that one thing in the game.
TEST_F(PictureTest, AllShadersCanBeBuilt) {
    LogCapture log;
    for (const std::string& path : Assets::List("Shaders", Shader::Kind.suffix)) {
        std::string text;
        ASSERT_TRUE(Assets::Read(path + Shader::Kind.suffix, text));
        if (text.find("void main") == text.npos || path == "Shaders/Hidden") continue; // a part of others
        auto* shader = Assets::Load<Shader>(path);
        for (ShaderKeywords keywords :
             {ShaderKeywords{}, ShaderKeywords{"SHAPE", "BENT", "SWAYING"},
              ShaderKeywords{"SHADOWS", "SOFT_SHADOWS", "LAMPS", "SWAYING", "SMOOTHED"},
              ShaderKeywords{"SHADOWS", "QUADS", "HIDES_ITSELF", "OUTFIT", "LIT"},
              ShaderKeywords{"TEXTURED", "LAMPS", "TARGET", "_SKIN_TYPE_VORONOI"}})
            shader->Program(keywords.Bits());
    }
    for (Material* material : Assets::LoadAll<Material>("Materials"))
        EXPECT_TRUE(material->shader) << material->Path();
    EXPECT_EQ(log.Text(), "");
}

TEST_F(PictureTest, BrokenShadersAreNamedAndTheRestIsDrawn) {
    auto broken = Shader::Read({"", "Broken.glsl", "void main() { nonsense }"});
    Material material;
    material.shader = Assets::Add("Broken", std::unique_ptr<Shader>(static_cast<Shader*>(broken.release())));
    PutBox(Blue, {-1, 0, 4}).SetMaterial(&material);
    PutBox(Red, {1, 0, 4});
    LogCapture log;
    Image image = Draw();
    Draw();
    EXPECT_TRUE(log.Contains("Broken.glsl")) << log.Text();
    EXPECT_EQ(log.Text().find("Broken"), log.Text().rfind("Broken")) << "once is enough";
    EXPECT_TRUE(IsReddish(image.At(Size * 3 / 4, Size / 2)));
}
