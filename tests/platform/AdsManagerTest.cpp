#include "platform/AdsManager.h"
#include "engine/net/Network.h"
#include "engine/scene/Time.h"
#include "engine/storage/Preferences.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include "support/QuickAds.h"
#include <gtest/gtest.h>

TEST(AdsManager, RewardsWhoLooksToTheEndWhileTheGameStandsStill) {
    GameWorld game;
    SetQuickAds(3);
    int rewards = 0;
    auto ask = [&] { AdsManager::ShowAds([&] { rewards++; }, "test"); };
    ask();
    ask(); // ignored while an ad is shown
    double began = Time::Now();
    game.Run(0.8f);
    EXPECT_EQ(rewards, 0);
    EXPECT_NEAR(Time::Now(), began, 0.1);
    game.Run(1);
    EXPECT_EQ(rewards, 1);
    EXPECT_GT(Time::Now(), began + 0.5);

    ask(); // the next ad isn't loaded yet
    EXPECT_FALSE(AdRewardAds::IsShown());
    game.Run(1.5f);
    EXPECT_TRUE(AdsManager::IsReadyRewardedAd());
    ask();
    EXPECT_TRUE(AdRewardAds::Close());
    EXPECT_TRUE(AdsManager::IsReadyRewardedAd()) << "the ad wasn't watched";
    game.Run(2);
    EXPECT_EQ(rewards, 1);
    EXPECT_EQ(AdsManager::AdsShownToday(), 1);
}

// The host's world stands still only while nobody else is in it.
TEST(AdsManager, DoesntHoldUpAFriendWhoJoinsMeanwhile) {
    GameWorld host, guest;
    host.Host();
    ASSERT_TRUE(host.Until(GameWorld::IsPlaying));
    AdsManager::ShowAds([] {}, "test");
    guest.Join();
    ASSERT_TRUE(guest.Until(GameWorld::IsPlaying));
    host.Enter();
    uint32_t before = Network::Tick();
    host.Run(1);
    EXPECT_GT(Network::Tick(), before + 20);
    EXPECT_TRUE(AdRewardAds::IsShown());
    EXPECT_TRUE(Player::LocalPlayer->BlockInputs());
    AdRewardAds::Close();
    EXPECT_FALSE(Player::LocalPlayer->BlockInputs());
}

TEST(AdsManager, EndsForTheDayAtItsLimit) {
    GameWorld game;
    SetQuickAds();
    AdsManager::ShowAds([] {}, "test");
    game.Run(1.5f);
    Preferences::SetInt("AdsShownToday", 500);
    AdsManager::ShowAds([] {}, "test");
    EXPECT_FALSE(AdRewardAds::IsShown());
    Preferences::SetString("LastAdShownDate", "20200101");
    AdsManager::ShowAds([] {}, "test");
    EXPECT_TRUE(AdRewardAds::IsShown());
}

TEST(AdsManager, SparesNewPlayersWhatGivesNothing) {
    GameWorld game;
    SetQuickAds();
    int completed = 0;
    auto ask = [&](bool isForce) { AdsManager::ShowInterstitialAd(isForce, [&] { completed++; }); };
    for (int i = 0; i < 3; i++) ask(false);
    EXPECT_EQ(completed, 3);
    ask(false); // too soon after the start
    EXPECT_FALSE(AdRewardAds::IsShown());
    ask(true);
    EXPECT_TRUE(AdRewardAds::IsShown());
    EXPECT_EQ(completed, 4);
    game.Run(179);
    ask(false);
    EXPECT_FALSE(AdRewardAds::IsShown());
    game.Run(2);
    ask(false);
    EXPECT_TRUE(AdRewardAds::IsShown());
}
