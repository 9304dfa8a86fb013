/*
 * Steps a floating text through its life in 0.01-second frames, checking position, facing and size
 * midway, then that it disappears on time.
 */
#include "world/WorldText.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Template.h"
#include <gtest/gtest.h>

TEST(WorldText, RisesTowardsTheSkyAndVanishes) {
    World world;
    auto* camera = Object::Create("Camera")->Add<Camera>();
    // Yaw of 90 degrees points the camera along +x, hence the expected forward x of 1 below.
    camera->object.SetRotation(Quat::Euler(0, 90, 0));
    GameInfo::CurCamera = camera;
    Ref<WorldText> text =
        Instantiate(Assets::Load<Template>("Screens/WorldText"), {5, 2, 0}, Quat::Identity)->Get<WorldText>();
    text->SetText("输了", 0.2f);
    text->FloatAndRemoveAnimation();
    for (int i = 0; i < 150; i++) FrameLoop::Run(0.01f);
    EXPECT_NEAR(Distance(text->object.Position(), {5, 2.5f, 0}), 0, 0.02f);
    EXPECT_NEAR(text->object.Forward().x, 1, 1e-3f);
    EXPECT_FLOAT_EQ(text->object.Scale().x, 1);
    // Reaches 3.1 seconds in total with the text still alive; 25 more frames make 3.35, by which
    // time the Ref must test false.
    for (int i = 0; i < 160; i++) FrameLoop::Run(0.01f);
    EXPECT_TRUE(text);
    for (int i = 0; i < 25; i++) FrameLoop::Run(0.01f);
    EXPECT_FALSE(text);
}
