#include "platform/AdsManager.h"
#include "economy/DailyTaskManager.h"
#include "engine/scene/Time.h"
#include "engine/storage/Preferences.h"
#include "platform/AdRewardAds.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>
#include <unistd.h>

TEST(AdsManager, RewardsWhoLooksToTheEndWhileTheGameStandsStill) {
    GameWorld game;
    int rewards = 0;
    AdsManager::ShowAds([&] { rewards++; }, "test");
    AdsManager::ShowAds([&] { rewards++; }, "test"); // one at a time
    double began = Time::Now();
    game.Run(4);
    EXPECT_EQ(rewards, 0);
    EXPECT_NEAR(Time::Now(), began, 0.1);
    EXPECT_TRUE(game.Until([&] { return rewards > 0; }, 6));
    game.Run(1);
    EXPECT_EQ(rewards, 1);
    EXPECT_GT(Time::Now(), began + 0.5);

    AdsManager::ShowAds([&] { rewards++; }, "test");
    game.Run(1);
    EXPECT_TRUE(AdRewardAds::Close());
    game.Run(10);
    EXPECT_EQ(rewards, 1);
    EXPECT_EQ(DailyTaskManager::GetTaskCount(DailyTaskManager::AdsKey), 1);
}

TEST(AdsManager, EndsForTheDayAtItsLimit) {
    std::string folder = testing::TempDir() + "ads-" + std::to_string(getpid());
    {
        GameWorld today(folder);
        for (int i = 0; i < 500; i++) DailyTaskManager::AddTaskCount(DailyTaskManager::AdsKey);
        AdsManager::ShowAds([] {}, "test");
        EXPECT_FALSE(AdRewardAds::Close());
        std::string counts = Preferences::GetString("DailyTaskData");
        Preferences::SetString("DailyTaskData", counts.replace(counts.find("20"), 4, "2020"));
    }
    {
        GameWorld later(folder);
        AdsManager::ShowAds([] {}, "test");
        EXPECT_TRUE(AdRewardAds::Close());
    }
    std::filesystem::remove_all(folder);
}

TEST(AdsManager, SparesNewPlayersWhatGivesNothing) {
    GameWorld game;
    int completed = 0;
    auto ask = [&](bool isForce) { AdsManager::ShowInterstitialAd(isForce, [&] { completed++; }); };
    for (int i = 0; i < 3; i++) ask(false);
    EXPECT_EQ(completed, 3);
    ask(false); // too soon after the start
    EXPECT_TRUE(AdRewardAds::IsReady());
    ask(true);
    EXPECT_FALSE(AdRewardAds::IsReady());
    EXPECT_EQ(completed, 4);
    game.Run(179);
    ask(false);
    EXPECT_TRUE(AdRewardAds::IsReady());
    game.Run(2);
    ask(false);
    EXPECT_FALSE(AdRewardAds::IsReady());
}
