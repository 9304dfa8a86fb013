#include "hud/DripText.h"
#include "core/GameInfo.h"
#include "engine/scene/Frame.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include <gtest/gtest.h>

static void RunFor(float seconds) {
    for (int i = static_cast<int>(std::lround(seconds * 100)); i > 0; i--) FrameLoop::Run(0.01f);
}

TEST(DripText, BobsAndShimmersWithoutDriftingAway) {
    World world;
    Object::Create("Info")->Add<GameInfo>()->DripGradient = {{{0, Color(1, 0, 0)}, {1, Color(0, 1, 0)}}};
    auto* canvas = Object::Create("Screen")->Add<Canvas>();
    auto* text = Object::Create("Text", &canvas->object)->Add<Label>();
    text->SetText("金 鱼");
    auto look = [&] {
        canvas->Mesh();
        return canvas->Mesh().Vertices();
    };
    auto still = look();
    auto* drip = text->object.Add<DripText>();
    float highest = 0;
    bool moves = false;
    for (int i = 0; i < 300; i++) {
        RunFor(0.01f);
        auto now = look();
        ASSERT_EQ(now.size(), 8u); // the space has no letter that could move
        float lift = now[0].position.y - still[0].position.y;
        highest = std::max(highest, std::abs(lift));
        moves |= lift != now[4].position.y - still[4].position.y;
        EXPECT_EQ(now[0].color, still[0].color);
    }
    EXPECT_NEAR(highest, 1.5f, 0.05f);
    EXPECT_TRUE(moves) << "all letters as one";
    drip->SetDrip(true);
    RunFor(0.01f);
    Pixel before = look()[0].color;
    EXPECT_EQ(before.b, 0);
    RunFor(0.3f);
    EXPECT_NE(look()[0].color, before);

    auto brightness = [&] { return look()[0].color.r + look()[0].color.g; };
    int onPaper = brightness();
    TextStyle style = text->Style();
    style.outlineWidth = 0.3f;
    text->SetStyle(style);
    EXPECT_GT(2 * brightness(), 3 * onPaper);
}
