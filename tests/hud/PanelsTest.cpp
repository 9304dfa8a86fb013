#include "engine/core/World.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "hud/CrosshairView.h"
#include "hud/HeldItemUI.h"
#include "hud/VitalBar.h"
#include "hud/VoiceUI.h"
#include <gtest/gtest.h>

struct Panels : testing::Test {
    World world;
    Object* screen = Object::Create("Screen");

    Panels() { screen->Add<Canvas>(); }
    template<class Panel> Panel* Make(const char* path) {
        return Instantiate(Assets::Load<Template>(path), screen)->Get<Panel>();
    }
    static void RunFor(float seconds) {
        for (int i = static_cast<int>(std::lround(seconds * 100)); i > 0; i--) FrameLoop::Run(0.01f);
    }
};

TEST_F(Panels, LossesLeaveAStripOnTheBarThatFollows) {
    auto* bar = Make<VitalBar>("Screens/HudVital");
    auto fill = [&](const char* part) { return bar->object.Find(part)->Get<Picture>()->Fill(); };
    auto expect = [&](float now, float strip) {
        EXPECT_NEAR(fill("Bar/Fill"), now, 1e-3f);
        EXPECT_NEAR(fill("Bar/Lag"), strip, 1e-3f);
    };
    bar->SetPercent(0.8f);
    expect(0.8f, 0.8f);
    bar->SetPercent(0.3f);
    expect(0.3f, 0.8f);
    RunFor(0.25f);
    expect(0.3f, 0.3f + 0.5f * 0.25f);
    bar->SetPercent(0.6f);
    RunFor(0.5f);
    expect(0.6f, 0.6f);
}

TEST_F(Panels, ToastsFadeWhileTimeStandsStillAndANewOneBeginsAnew) {
    auto* panel = Make<HeldItemUI>("Screens/HudHeld");
    Object* toast = panel->object.Find("Inventory Toast");
    Time::SetScale(0);
    panel->ShowToast("道具栏已满");
    RunFor(1.5f);
    EXPECT_LT(toast->Get<CanvasGroup>()->Alpha(), 0.9f);
    panel->ShowToast("钱不够");
    EXPECT_EQ(toast->Find("Text")->Get<Label>()->Text(), "钱不够");
    RunFor(0.7f);
    EXPECT_EQ(toast->Get<CanvasGroup>()->Alpha(), 1);
    RunFor(1.8f);
    EXPECT_TRUE(toast->IsActive());
    RunFor(0.2f);
    EXPECT_FALSE(toast->IsActive());
}

TEST_F(Panels, CrosshairClosesInAtTheSamePaceWhateverTheFrameRate) {
    for (int frames : {3, 30}) {
        auto* crosshair = Make<CrosshairView>("UI/Crosshair");
        crosshair->SetLocked(true);
        for (int i = 0; i < frames; i++) FrameLoop::Run(0.1f / static_cast<float>(frames));
        EXPECT_NEAR(crosshair->object.Find("Mark")->LocalScale().x, 0.85f, 0.002f);
    }
}

TEST_F(Panels, TheVoicesLevelAppearsWhileThePlayerSpeaks) {
    auto* panel = Make<VoiceUI>("Screens/HudVoice");
    for (auto [decibels, size, alpha] :
         {std::array{-80.0f, 0.752f, 0.0f}, {-40, 0.877f, 1}, {0, 1, 1}, {-75, 0.767f, 0}}) {
        panel->SetVoiceVolume(decibels);
        RunFor(0.3f);
        EXPECT_NEAR(panel->object.Find("Level")->LocalScale().x, size, 1e-3f);
        EXPECT_EQ(panel->Get<CanvasGroup>()->Alpha(), alpha);
    }
}
