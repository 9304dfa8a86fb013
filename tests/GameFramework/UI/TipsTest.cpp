#include "GameFramework/UI/CommonTipsUI.h"
#include "GameFramework/UI/FloatingTipItem.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/TopCanvasManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include <gtest/gtest.h>

namespace {
struct TipsTest : testing::Test {
    World world;
    Object& top = *AddTopCanvas();

    TipsTest() { Run(0.01f); }
    static Object* AddTopCanvas() { return Instantiate(Assets::Load<Template>("Screens/TopCanvas")); }
    static void Run(float seconds) {
        for (int i = ToFrames(seconds); i > 0; i--) FrameLoop::Run(0.01f);
    }
    static int ToFrames(float seconds) { return static_cast<int>(std::lround(seconds * 100)); }
    void Click(const std::string& path) { top.Find(path)->Get<Button>()->Click(); }
    bool Shows(const char* path) { return top.Find(path)->IsActive(); }
    std::string TextAt(const std::string& path) { return top.Find(path)->Get<Label>()->Text(); }
};
} // namespace

TEST_F(TipsTest, TipsRiseFadeAndAreUsedAgain) {
    for (const char* text : {"1", "2", "3", "4", "5", "6"}) SecondTipUI::Show(text);
    std::vector<std::string> texts;
    auto tips = top.Find("TipParent")->Children();
    for (Object* tip : tips) {
        texts.push_back(tip->GetInChildren<Label>()->Text());
        EXPECT_TRUE(tip->IsActive());
    }
    EXPECT_EQ(texts, (std::vector<std::string>{"6", "2", "3", "4", "5"}));
    Run(0.5f);
    for (Object* tip : tips) EXPECT_NEAR(ScreenRect::Of(*tip).Position().y, 300, 0.1f);
    // No two tips cover each other, so all can be read.
    auto bubble = [&](int i) { return ScreenRect::Of(*tips[i]->Find("Bubble")).Corners(); };
    Run(0.5f);
    for (int newer : {0, 4, 3, 2}) {
        int older = newer == 0 ? 4 : newer - 1;
        EXPECT_GT(bubble(older)[0].y, bubble(newer)[2].y) << newer;
    }
    Run(0.5f);
    EXPECT_NEAR(tips[0]->Get<CanvasGroup>()->Alpha(), 0.5f, 0.01f);
    Run(1.05f);
    for (Object* tip : tips) EXPECT_FALSE(tip->IsActive());
}

TEST_F(TipsTest, OnlyTheLatestQuestionIsAnswered) {
    std::string answers;
    CommonTipsUI::Show("1", "", [&] { answers += "first "; });
    CommonTipsUI::Show("2", "删除？", [&] {
        answers += "second ";
        CommonTipsUI::Show("3", "");
    });
    EXPECT_EQ(TextAt("Dialog/Window/Content"), "删除？");
    Click("Dialog/Window/Buttons/Confirm");
    EXPECT_EQ(answers, "second ");
    EXPECT_TRUE(Shows("Dialog")); // question 3, which the answer has opened
    Click("Dialog/Window/Buttons/Cancel");
    EXPECT_FALSE(Shows("Dialog"));
    EXPECT_EQ(answers, "second ");
}

TEST_F(TipsTest, ASceneThatComesAgainBringsNoSecondTopCanvas) {
    Ref<Object> second = AddTopCanvas();
    Run(0.02f);
    EXPECT_FALSE(second);
    CommonTipsUI::Show("还在", "");
    EXPECT_TRUE(Shows("Dialog"));
}

TEST_F(TipsTest, NoticesWaitForTheirTimeOrAnswer) {
    auto& manager = *TopCanvasManager::Existing();
    manager.ShowPopupConnection("正在连接", 0.5f);
    Run(0.4f);
    EXPECT_TRUE(Shows("Connection"));
    Run(0.2f);
    EXPECT_FALSE(Shows("Connection"));

    int answers = 0;
    manager.ShowPopupError("断线", [&] { answers++; });
    Click("Error/Window/Buttons/Confirm");
    EXPECT_FALSE(Shows("Error"));
    manager.ShowPopupTip({.cancelBtnText = "以后", .cancelAction = [&] { answers += 10; }});
    EXPECT_EQ(TextAt("Question/Window/Buttons/Confirm/Text"), "确定");
    EXPECT_EQ(TextAt("Question/Window/Buttons/Cancel/Text"), "以后");
    Click("Question/Window/Buttons/Cancel");
    EXPECT_EQ(answers, 11);
    manager.ShowPopupTip({.hideCancelButton = true});
    EXPECT_FALSE(Shows("Question/Window/Buttons/Cancel"));
}

TEST_F(TipsTest, AdNoticesGoByTheClockOnTheWall) {
    auto& manager = *TopCanvasManager::Existing();
    Time::SetScale(0);
    manager.ShowAdsTip("一", 0.5f);
    manager.ShowAdsTip("二");
    EXPECT_EQ(TextAt("Ads/Text"), "一");
    Run(0.6f);
    EXPECT_FALSE(Shows("Ads"));
    manager.ShowAdsTip("三");
    Run(2);
    EXPECT_TRUE(Shows("Ads"));
}

TEST(Tips, AreLoggedWhereNobodySeesThem) {
    World world;
    LogCapture log;
    SecondTipUI::Show("没有屏幕");
    TopCanvasManager::Instance()->ShowTip("没有模板");
    CommonTipsUI::Show("问题", "", [] { FAIL(); });
    EXPECT_TRUE(log.Contains("没有屏幕"));
    EXPECT_TRUE(log.Contains("没有模板"));
    EXPECT_TRUE(log.Contains("问题"));
}
