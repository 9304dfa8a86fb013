#include "core/VantelUtils.h"
#include "effects/DecalManager.h"
#include "effects/HitmarkerManager.h"
#include "effects/ParticleManager.h"
#include "effects/SpriteManager.h"
#include "effects/VFXManager.h"
#include "engine/core/Log.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Sprite.h"
#include "items/AudioSequence.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include "texts/LocalizationManager.h"
#include <gtest/gtest.h>

static const Object& Part(const char* path) { return *Scenes::FindObject("Effects")->Find(path); }

TEST(Effects, NoPlaceIsForgottenWhenOneIsWantedOften) {
    GameWorld game;
    Vec3 places[] = {{1, 5, 0}, {2, 5, 0}, {3, 5, 0}};
    for (Vec3 place : places) ParticleManager::Play("Blood", place, Vec3::Right);
    VFXManager::Play("WaterSplash", places[0]);
    for (Vec3 place : places) {
        game.Run(GameWorld::FrameSeconds);
        EXPECT_EQ(Part("Particles/Blood").Position(), place);
    }
    EXPECT_LT(Distance(Part("Particles/Blood").Forward(), Vec3::Right), 0.001f);
    // Upwards, if no direction is given.
    EXPECT_LT(Distance(Part("Visual effects/WaterSplash").Forward(), Vec3::Up), 0.001f);

    LogCapture log;
    ParticleManager::Play("Nonsense", {});
    ParticleManager::Play("More of it", {}); // silent, so that a hostile host can't fill the log
    EXPECT_EQ(log.Text(), "warning: Could not find Nonsense in Particles\n");
}

TEST(Effects, AFloodOfThemIsSoonOver) {
    GameWorld game;
    for (int i = 0; i < 1000; i++) ParticleManager::Play("Blood", {1, 5, 0});
    game.Run(1);
    ParticleManager::Play("Blood", {2, 5, 0});
    game.Run(GameWorld::FrameSeconds);
    EXPECT_EQ(Part("Particles/Blood").Position(), (Vec3{2, 5, 0}));
}

static std::vector<const Object*> VisibleDecals() {
    std::vector<const Object*> visible;
    for (const Object* decal : Part("Decals").Children())
        if (decal->IsActive()) visible.push_back(decal);
    return visible;
}

TEST(Effects, DecalsTakeTurnsAndGoWithTheBlood) {
    GameWorld game;
    auto lay = [](int count) {
        for (int i = 0; i < count; i++)
            DecalManager::SpawnDecal("BloodDecal2", {static_cast<float>(i), 0, 0}, Vec3::Up, 0.5f, 0.1f);
    };
    lay(3);
    game.Run(0.2f);
    ASSERT_EQ(VisibleDecals().size(), 3);
    const Object& first = *VisibleDecals()[0];
    EXPECT_LT(Distance(first.Position(), {0, 0.006f, 0}), 0.0001f);
    EXPECT_LT(Distance(first.Forward(), Vec3::Up), 0.001f);
    EXPECT_FLOAT_EQ(first.LocalScale().x, 0.5f);
    lay(100);
    EXPECT_LT(VisibleDecals().size(), 50);

    DecalManager::ToggleBlood(false);
    VantelUtils::PlayBloodEffects({0, 1, 0}, -Vec3::Up, 20);
    EXPECT_TRUE(VisibleDecals().empty());
    lay(1); // marks that aren't blood are still shown
    EXPECT_EQ(VisibleDecals().size(), 1);
    DecalManager::ToggleDecals(false);
    lay(1);
    EXPECT_TRUE(VisibleDecals().empty());
}

TEST(Effects, SequencesPlayInTimeUntilTheirOwnerStopsThem) {
    GameWorld game;
    game.Host();
    ASSERT_TRUE(game.Until([] { return *Player::LocalPlayer && Player::LocalPlayerEnabled; }));
    LogCapture log; // each sound that doesn't exist is logged at the time when it would play
    AudioSequence sequence{.Steps = {{{"First"}, 0.2f}, {{}, 0.1f}, {{"Third"}, 0.1f}}};
    Object *owner = Object::Create("Owner"), *other = Object::Create("Other");
    AudioSequenceManager::PlayPlayerSequence(sequence, *Player::LocalPlayer, owner);
    game.Run(0.15f);
    EXPECT_FALSE(log.Contains("First"));
    game.Run(0.1f);
    EXPECT_TRUE(log.Contains("First"));
    EXPECT_FALSE(log.Contains("Third"));
    AudioSequenceManager::CancelAllActiveSequencesFromOwner(other);
    game.Run(0.3f);
    EXPECT_TRUE(log.Contains("Third"));

    // Older files have three lists.
    Json json;
    ReadContext context("test", true);
    EXPECT_EQ(Json::Parse(R"({"Clips": ["Old", "Older"], "Timers": [0.1], "Volumes": [2]})", json), "");
    AudioSequence old;
    EXPECT_TRUE(ValueTraits<AudioSequence>::Read(old, json, context));
    EXPECT_EQ(WriteJson(old), WriteJson(AudioSequence{.Steps = {{{"Old"}, 0.1f, 2}, {{"Older"}, 0, 1}}}));

    sequence.Steps = {{{"Never"}, 0.1f}};
    AudioSequenceManager::PlayPlayerSequence(sequence, *Player::LocalPlayer, owner);
    AudioSequenceManager::PlayPlayerSequence(sequence, *Player::LocalPlayer, other);
    AudioSequenceManager::CancelAllActiveSequencesFromOwner(owner);
    Destroy(other);
    game.Run(0.3f);
    EXPECT_FALSE(log.Contains("Never"));
}

TEST(Effects, KillsAreMarkedTwiceAsLong) {
    GameWorld game;
    auto visible = [] {
        auto markers = Part("Hit markers").Children();
        return std::count_if(markers.begin(), markers.end(),
                             [](const Object* marker) { return marker->IsActive(); });
    };
    for (int i = 0; i < 15; i++) HitmarkerManager::AddHitMarker({0, 5, 5}, i == 14);
    EXPECT_EQ(visible(), 10); // the oldest ones were reused
    game.Run(0.5f);
    EXPECT_EQ(visible(), 1);
    game.Run(0.4f);
    EXPECT_EQ(visible(), 0);
}

TEST(Effects, AKeyHidesTheMarks) {
    GameWorld game;
    game.Host();
    ASSERT_TRUE(game.Until(GameWorld::IsPlaying));
    auto press = [&] {
        for (bool isDown : {true, false}) {
            RawInput::SetKey("period", isDown);
            game.Run(GameWorld::FrameSeconds);
        }
    };
    auto spawn = [] { DecalManager::SpawnDecal("BloodDecal1", {0, 1, 0}, Vec3::Up, 1, 0); };
    spawn();
    press();
    spawn();
    EXPECT_EQ(VisibleDecals().size(), 0u);
    press();
    spawn();
    EXPECT_EQ(VisibleDecals().size(), 1u);
}

TEST(SpriteManager, NamesWhatAnActionListensTo) {
    GameWorld game;
    struct {
        const char *action, *display;
    } cases[] = {{"PlayerMove", "[W/S/A/D]"},
                 {"PlayerJump", "[Space]"},
                 {"PlayerLeftClick", "<sprite name=\"Keyboard & Mouse-Light-Mouse_Left_Key_Light\">"},
                 {"InventoryScroll", "滚轮"}};
    for (auto [action, display] : cases)
        EXPECT_EQ(SpriteManager::GetKeyboardBindingDisplay(InputActions::Get(action), "Keyboard"), display);

    for (const char* picture : {"Mouse_Left_Key_Light", "Mouse_Right_Key_Light"})
        EXPECT_TRUE(Sprite::Load(Format("TextSprites/Keyboard & Mouse-Light-{}", picture)));

    std::string name;
    EXPECT_TRUE(SpriteManager::ControllerInputToSpriteName("<Gamepad>/select",
                                                           SpriteManager::ControllerType::Playstation, name));
    EXPECT_EQ(name, "<sprite name=\"PS5-PS5_Share_Alt\">");
    EXPECT_FALSE(SpriteManager::ControllerInputToSpriteName("<Gamepad>/start",
                                                            SpriteManager::ControllerType::Xbox, name));
    EXPECT_EQ(SpriteManager::GetDirectionName("UP"), LocalizationManager::UpLocalized());
    EXPECT_EQ(SpriteManager::GetDirectionName("Away"), "Away");
}
