#include "core/ConnectionManager.h"
#include "core/GameRules.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "core/Server.h"
#include "core/ServerSettings.h"
#include "core/Steam.h"
#include "engine/core/Log.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerUI.h"
#include "support/GameWorld.h"
#include "texts/LocalizationManager.h"
#include <gtest/gtest.h>

static bool HasPlayers(size_t count) {
    return Player::LocalPlayer && PlayerManager::Players->size() == count;
}
static auto Players(size_t count) {
    return [count] { return HasPlayers(count); };
}

TEST(Session, TwoPlayersMeetAndPart) {
    GameWorld host;
    host.Host();
    ASSERT_TRUE(host.Until(Players(1)));
    std::vector<std::string> told;
    PlayerUI::ShowToast->Add(&**ConnectionManager::Instance, [&](auto& text) { told.push_back(text); });
    std::string name;
    {
        GameWorld guest;
        guest.Join();
        ASSERT_TRUE(guest.Until(Players(2)));
        ASSERT_TRUE(host.Until(Players(2)));
        host.Run(0.2f);
        name = PlayerManager::OtherPlayers->front()->SteamName();
        guest.Enter();
        EXPECT_EQ(PlayerManager::OtherPlayers->size(), 1u);
        guest.Enter();
        EXPECT_TRUE(Server::Instance);
        EXPECT_NE(*Player::LocalPlayer, nullptr);
    }
    EXPECT_TRUE(host.Until(Players(1)));
    auto news = [&](const char* text) { return Format(LocalizationManager::Text(text), name); };
    EXPECT_EQ(told, std::vector({news("FriendCame"), news("FriendLeft")}));
}

TEST(Session, BeginsOnThisDeviceForWhoAsksForAnOnlineLobby) {
    GameWorld host, guest;
    host.Enter();
    EXPECT_TRUE(ConnectionManager::Instance->CreateOnlineLobby(1)); // the number of players isn't limited
    ASSERT_TRUE(host.Until(Players(1)));
    guest.Enter();
    EXPECT_TRUE(ConnectionManager::Instance->JoinOnlineLobby({7}));
    EXPECT_TRUE(guest.Until(Players(2)));
}

TEST(Session, LeavesNothingBehind) {
    GameWorld game;
    auto count = [] {
        size_t objects = 0;
        for (Scene* scene : Scenes::Loaded())
            for (Object* root : scene->Roots()) objects += root->AllInChildren<Component>().size();
        return objects;
    };
    size_t before = count();
    LogCapture log;
    for (int i = 0; i < 10; i++) {
        double start = Time::Now();
        game.Host();
        ASSERT_TRUE(game.Until(Players(1)));
        EXPECT_LE(Time::ForPicture(), Time::Now() - start) << "it grows too coarse for shaders";
        game.Leave();
        game.Run(0.2f);
        ASSERT_EQ(count(), before);
        ASSERT_FALSE(Server::Instance || Player::LocalPlayer);
    }
    EXPECT_EQ(log.Text(), "");
}

TEST(Session, ASecondHostHasASessionOfItsOwnAndAGuestGoesBackWithItsHost) {
    GameWorld guest, second;
    int lost = 0;
    {
        GameWorld host;
        host.Host();
        ASSERT_TRUE(host.Until(Players(1)));
        LogCapture log;
        second.Host();
        ASSERT_TRUE(second.Until(Players(1)));
        guest.Join();
        ASSERT_TRUE(guest.Until(Players(2)));
        EXPECT_TRUE(host.Until(Players(2)));
        guest.Enter();
        ConnectionManager::OnConnectionLost->Add(&**ConnectionManager::Instance, [&] { lost++; });
    }
    ASSERT_TRUE(guest.Until([&] { return lost == 1; }, 60));
    guest.Join();
    EXPECT_TRUE(guest.Until(Players(2)));
    EXPECT_TRUE(second.Until(Players(2)));
}

TEST(Session, WhoLetsNobodyInKeepsNoFriendsApart) {
    GameWorld alone, host, guest;
    alone.Host();
    ASSERT_TRUE(alone.Until(Players(1)));
    GameRules::Current->Guests = false;
    host.Host();
    ASSERT_TRUE(host.Until(Players(1)));
    guest.Join();
    EXPECT_TRUE(guest.Until(Players(2)));
    EXPECT_TRUE(host.Until(Players(2)));
}

TEST(Session, WhoFindsNoFreePortPlaysAlone) {
    GameWorld hosts[ConnectionManager::MostHosts], alone;
    for (GameWorld& host : hosts) host.Host();
    alone.Host();
    EXPECT_TRUE(alone.Until(Players(1)));
}

TEST(Session, AGuestReadsThatTheHostIsSilentOrLeaves) {
    GameWorld guest;
    std::vector<std::string> told;
    {
        GameWorld host;
        host.Host();
        ASSERT_TRUE(host.Until(Players(1)));
        guest.Join();
        ASSERT_TRUE(guest.Until(Players(2)));
        PlayerUI::ShowToast->Add(&**ConnectionManager::Instance, [&](auto& text) { told.push_back(text); });
        for (int frame = 0; frame < 200; frame++) FrameLoop::Run(GameWorld::FrameSeconds);
        EXPECT_EQ(told, std::vector{LocalizationManager::Text("HostSilent")});
        guest.Run(1);
        EXPECT_TRUE(HasPlayers(2));
    }
    guest.Run(0.1f);
    EXPECT_EQ(Network::LastFarewell(), Farewell::HostLeft);
}

TEST(Session, SettingsAndIslandFollowTheHost) {
    GameWorld host, guest;
    host.Host();
    ASSERT_TRUE(host.Until(Players(1)));
    ServerSettings::Instance->SetDifficulty(Difficulty::Hard);
    EXPECT_EQ(ServerSettings::DamageMultiplier, 1.25f);
    guest.Join();
    ASSERT_TRUE(guest.Until(Players(2)));
    EXPECT_EQ(ServerSettings::HealthMultiplier, 1.25f);
    LogCapture log; // other islands are still to be made
    ServerSettings::Instance->ToggleOneShot();
    guest.Run(0.2f);
    EXPECT_FALSE(ServerSettings::OneShotEnabled());
    host.Enter();
    OnlineIslandManager::Instance->UnlockIsland(1);
    EXPECT_EQ(OnlineIslandManager::MaxIslandUnlocked(), 2);
    host.Leave();
    host.Host(); // another world, with the usual difficulty
    EXPECT_EQ(ServerSettings::DamageMultiplier, 1.0f);
}

TEST(OnlineIslandManager, DerivesTheHighestIslandOfOldSaves) {
    uint8_t expected[] = {2, 2, 3, 4, 5, 5};
    for (uint8_t island = 0; island < 6; island++)
        EXPECT_EQ(OnlineIslandManager::SanitizeMaxIsland(255, island), expected[island]);
    EXPECT_EQ(OnlineIslandManager::SanitizeMaxIsland(3, 0), 3);
}
