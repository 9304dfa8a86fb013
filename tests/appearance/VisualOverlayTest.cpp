#include "appearance/VisualOverlay.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Format.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/math/Math.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Template.h"
#include "quests/NPC.h"
#include "quests/NPCManager.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

namespace {
template<class T> T* Make(const std::string& path, const std::string& text) {
    auto asset = T::Kind.load({path, path + T::Kind.suffix, text});
    return Assets::Add(path, std::unique_ptr<T>(static_cast<T*>(asset.release())));
}

// A box with hips and shoulders. `left` is where the left shoulder is.
Mesh* MakeBody(const std::string& path, float height = 1.75f, float left = -0.2f) {
    static constexpr const char* Recipe = R"({{"parts": [
        {{"box": [0.2, {}, 0.2], "at": [0, {}, 0]}},
        {{"bone": "Body", "at": [0, 0.9, 0], "parts": [
            {{"bone": "ArmUpper_L", "at": [{}, 0.4, 0]}}, {{"bone": "ArmUpper_R", "at": [{}, 0.4, 0]}}
        ]}}
    ]}})";
    return Make<Mesh>(path, Format(Recipe, height, height / 2, left, -left));
}

void MakeModel(const std::string& key, float left = -0.2f) {
    std::string mesh = "Tests/" + key;
    MakeBody(mesh, 1.75f, left);
    Make<Template>("CharacterRedesignV2/Visuals/" + key,
                   Format(R"({{"components": {{"SkinnedMeshRenderer": {{"_mesh": "{}"}}}}}})", mesh));
}

struct Figure {
    Object& object = *Object::Create("Figure");
    MeshRenderer &body = Part("Skin"), &hat = Part("Hat"), &outfit = Part("Outfit");

    explicit Figure(Mesh* mesh = MakeBody("Tests/Figure")) { body.SetMesh(mesh); }
    MeshRenderer& Part(const char* name) {
        return *Object::Create(name, &object)->Add<SkinnedMeshRenderer>();
    }
    VisualOverlay* Attach(const char* name, bool followOutfit = false) {
        return VisualOverlay::Attach(object, outfit, name, followOutfit);
    }
};
} // namespace

TEST(VisualOverlay, IsChosenByNameOrOutfit) {
    World world;
    for (const char* key :
         {"SwampDaughter_NPC", "Old_Man", "Bikini", "Roulette_NPC", "Slots_NPC", "Pufferfish_NPC"})
        MakeModel(key);
    const struct {
        const char *name, *outfit, *hat;
        bool follows;
        const char* model; // none: the figure stays as it is
    } cases[] = {
        {"Swamp Daughter NPC(Clone)", "Bikini", "", false, "SwampDaughter_NPC"},
        {" Old Man (Clone)", "", "", false, "Old_Man"},
        {"Old Man", "Raincoat", "", true, "Old_Man"},
        {"Old Man", "Bikini", "", true, "Bikini"},
        {"Old Man", "CasinoClothes", "TopHat", true, "Roulette_NPC"},
        {"Old Man", "CasinoClothes", "CasinoHair1", true, "Slots_NPC"},
        {"Nobody", "Sailor", "", true, nullptr},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Format("{} in {}", one.name, one.outfit));
        Figure figure;
        figure.outfit.SetMesh(MakeBody(Format("Clothes/{}", one.outfit)));
        figure.hat.SetMesh(MakeBody(Format("Clothes/{}", one.hat)));
        EXPECT_EQ(figure.Attach(one.name, one.follows) != nullptr, one.model != nullptr);
        EXPECT_EQ(figure.body.IsHidden(), one.model != nullptr);
        if (one.model) EXPECT_TRUE(figure.object.Find(one.model));
    }
    Figure figure;
    for (const char* outfit : {"Bikini", "LifeVest"}) {
        figure.outfit.SetMesh(MakeBody(Format("Clothes/{}", outfit)));
        figure.Attach("Old Man", true);
    }
    FrameLoop::Run(0.02f);
    EXPECT_TRUE(figure.object.Find("Pufferfish_NPC"));
    EXPECT_FALSE(figure.object.Find("Bikini"));
}

TEST(VisualOverlay, IsAsLargeAsTheFigureAndMovesLikeIt) {
    World world;
    MakeModel("Plain");
    MakeModel("Mirrored", 0.2f);
    const struct {
        float height;
        const char *model, *leftArm;
        float scale;
    } cases[] = {{1.75f, "Plain", "ArmUpper_L", 1},
                 {3.5f, "Mirrored", "ArmUpper_R", 2},
                 {0.05f, "Plain", "ArmUpper_L", 1}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.height);
        Figure figure(MakeBody(Format("Tests/Figure{}", one.height), one.height));
        figure.object.SetPose({5, 0, 1}, Quat::Euler(0, 70, 0));
        figure.Attach(one.model);
        const Object& model = *figure.object.Find(one.model);
        EXPECT_NEAR(model.LocalScale().y, one.scale, 1e-4f);

        Object &hips = *figure.body.object.Find("Body"), &arm = *hips.Find("ArmUpper_L");
        hips.SetLocalPosition({0, 0.8f, 0.1f});
        arm.SetLocalRotation(Quat::Euler(10, 20, 30));
        FrameLoop::Run(0.02f);
        EXPECT_LT(Distance(model.Find("Body")->Position(), hips.Position()), 1e-4f);
        for (const char* name : {"ArmUpper_L", "ArmUpper_R"}) {
            Quat wanted = std::string_view(name) == one.leftArm ? arm.Rotation() : hips.Rotation();
            EXPECT_LT(Angle(model.Find("Body")->Find(name)->Rotation(), wanted), 0.1f) << name;
        }
    }
}

TEST(VisualOverlay, IsSeenInPlaceOfTheFigure) {
    World world;
    MakeModel("Plain");
    Figure figure;
    Ref<VisualOverlay> overlay = figure.Attach("Plain");
    const auto* model = figure.object.Find("Plain")->Get<MeshRenderer>();
    for (bool isSeen : {false, true}) {
        figure.outfit.SetEnabled(isSeen);
        FrameLoop::Run(0.02f);
        EXPECT_EQ(model->IsEnabled(), isSeen);
        EXPECT_TRUE(figure.body.IsHidden());
    }
    Destroy(overlay);
    FrameLoop::Run(0.02f);
    EXPECT_FALSE(figure.body.IsHidden());
    EXPECT_FALSE(figure.object.Find("Plain"));
}

// The lighthouse keeper is one of the islanders with a model of their own.
TEST(VisualOverlay, RelaxesTheArmsOfIslandersWhoStand) {
    static constexpr uint8_t Keeper = 3;
    GameWorld game;
    game.Host();
    ASSERT_TRUE(game.Until([] { return NPCManager::IDToNpc(Keeper); }));
    game.Run(1); // until the arms hang down
    Object& figure = *NPCManager::IDToNpc(Keeper)->object.Find("Figure");
    figure.Get<ClipPlayer>()->SetEnabled(false);
    const Object &hand = *figure.FindBelow("Hand_R"), &elbow = *hand.Parent();
    const Object& model = *figure.Find("Lighthouse_Keeper")->FindBelow("Hand_R");
    auto turn = [&] {
        game.Run(0.1f);
        return Angle(hand.Position() - elbow.Position(), model.Position() - model.Parent()->Position());
    };
    EXPECT_GT(turn(), 8);
    for (const char* leg : {"LegUpper_L", "LegUpper_R"})
        figure.FindBelow(leg)->SetLocalRotation(Quat::Euler(-90, 0, 0));
    EXPECT_LT(turn(), 0.1f);
}
