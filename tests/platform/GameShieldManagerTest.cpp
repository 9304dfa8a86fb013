#include "platform/GameShieldManager.h"
#include "devtools/ChannelSdkTestPanel.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "platform/ChannelSDKManager.h"
#include "platform/CloudStatic.h"
#include "platform/GameDataStatic.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

using GameFramework::UIManager;

TEST(GameShieldManager, EndsWhenThePublisherSaysSo) {
    GameWorld game;
    struct {
        const char* titleData;
        int mapLevel;
        bool isShield;
    } cases[] = {
        {"{}", 0, true},
        {R"({"shieldLevel_Linux": "-1"})", 0, false},
        {R"({"shieldLevel_Linux": 1})", 1, true},
        {R"({"shieldLevel_Linux": "1"})", 2, false},
        {R"({"shieldLevel_Linux": "none"})", 4, true},
        {"{}", 5, false},
    };
    for (const auto& [titleData, mapLevel, isShield] : cases) {
        CloudStatic::ReceiveTitleData(titleData);
        GameDataStatic::AddPlayerStat(StatesType::maplevel,
                                      mapLevel - GameDataStatic::GetPlayerStates(StatesType::maplevel));
        EXPECT_EQ(GameShieldManager::IsShield(), isShield) << titleData << mapLevel;
    }
}

TEST(GameShieldManager, KnowsWhereThePlayerIs) {
    EXPECT_TRUE(GameShieldManager::IsIn("Oslo", R"({"status": "success", "city": "Oslo"})"));
    EXPECT_TRUE(
        GameShieldManager::IsIn("Oslo", R"({"status": "success", "regionName": "Oslo", "city": "Bryn"})"));
    for (const char* answer :
         {"", "<html>", R"({"status": "success"})", R"({"status": "fail", "city": "Oslo"})"})
        EXPECT_FALSE(GameShieldManager::IsIn("Oslo", answer)) << answer;
}

TEST(GameShieldManager, OpensAConsoleWithTheEleventhTap) {
    GameWorld game;
    auto* version = Scenes::FindObject("MainMenu")->Find("Panels/Version")->Get<Button>();
    for (int i = 0; i < 10; i++) version->Click();
    EXPECT_FALSE(UIManager::IsOpen<ChannelSdkTestPanel>());
    version->Click();
    EXPECT_TRUE(UIManager::IsOpen<ChannelSdkTestPanel>());
    EXPECT_FALSE(GameShieldManager::IsShield());
}

TEST(ChannelSdkTestPanel, SaysWhoIsLoggedInButNeverShowsTheToken) {
    GameWorld game;
    auto* panel = UIManager::Open<ChannelSdkTestPanel>();
    LogCapture log;
    panel->Get<ChannelSDKManager>()->CompleteFunc(true, "7", "Ann", std::string(28, 'q') + "1234");
    const std::string& shown = panel->object.FindBelow("Log")->Find("Text")->Get<Label>()->Text();
    for (const std::string* text : {&shown, &log.Text()}) {
        EXPECT_NE(text->find(std::string(28, '*') + "1234"), std::string::npos) << *text;
        EXPECT_EQ(text->find('q'), std::string::npos) << *text;
    }
}

TEST(ChannelSdkTestPanel, SaysWhichActionFailed) {
    GameWorld game;
    auto* panel = UIManager::Open<ChannelSdkTestPanel>();
    Destroy(panel->Get<ChannelSDKManager>());
    game.Run(GameWorld::FrameSeconds);
    panel->object.FindBelow("Login")->Get<Button>()->Click();
    const std::string& shown = panel->object.FindBelow("Log")->Find("Text")->Get<Label>()->Text();
    EXPECT_NE(shown.find("渠道登录异常："), std::string::npos) << shown;
}
