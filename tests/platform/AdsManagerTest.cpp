#include "platform/AdsManager.h"
#include "core/PlayerManager.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "engine/storage/Preferences.h"
#include "platform/AdRewardAds.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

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
    EXPECT_EQ(Preferences::GetInt("AdsShownToday"), 1);
}

TEST(AdsManager, EndsForTheDayAtItsLimit) {
    GameWorld game;
    AdsManager::ShowAds([] {}, "test"); // gives the day
    game.Run(9);
    Preferences::SetInt("AdsShownToday", AdsManager::DailyAdLimit);
    AdsManager::ShowAds([] {}, "test");
    EXPECT_FALSE(AdRewardAds::Close());
    Preferences::SetString("LastAdShownDate", "20200101");
    AdsManager::ShowAds([] {}, "test");
    EXPECT_TRUE(AdRewardAds::Close());
}
