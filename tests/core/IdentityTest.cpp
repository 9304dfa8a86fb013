#include "core/Steam.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>
#include <unistd.h>

TEST(OfflineIdentity, LastsAsLongAsTheDataFolder) {
    std::string folder = testing::TempDir() + "identity-test-" + std::to_string(getpid());
    uint64_t id;
    {
        GameWorld game(folder);
        id = OfflineIdentity::UserId();
        EXPECT_NE(id, 0u);
        for (const char* damaged : {"", "0", "4x", "-1", "99999999999999999999"}) {
            Preferences::SetString("Offline.UserId", damaged);
            EXPECT_EQ(OfflineIdentity::UserId(), id) << damaged;
        }
    }
    {
        GameWorld again(folder);
        EXPECT_EQ(OfflineIdentity::UserId(), id);
        Preferences::SetString("Offline.UserId", "42");
        EXPECT_EQ(OfflineIdentity::UserId(), 42u);
    }
    std::filesystem::remove_all(folder);
}

TEST(SteamFriends, NamePlayers) {
    GameWorld game;
    Preferences::SetString("Account.Name", "水手");
    EXPECT_EQ(SteamFriends::GetFriendPersonaName(SteamUser::GetSteamID()), "水手");
    EXPECT_EQ(SteamFriends::GetFriendPersonaName({5}), "Player 0005");
    LogCapture log;
    SteamFriends::ActivateGameOverlay("Friends");
    SteamFriends::ActivateGameOverlayInviteDialog({});
    EXPECT_EQ(log.Text(), "info: Steam friends is unavailable in the Steam-free build.\n");
}
