/*
 * Checks how players are told apart without Steam. Each GameWorld is a whole game within this
 * process, and calling one makes the static classes act on it, so the order of Enter, Join and
 * Until matters. A guest seals its secret for the host, and the seal must open only with that
 * world's key, on the connection it was made for and in the same session.
 */
#include "core/ConnectionManager.h"
#include "core/SaveManager.h"
#include "core/ServerSettings.h"
#include "core/Steam.h"
#include "engine/core/Log.h"
#include "engine/net/BadLink.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Secret.h"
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
        // Empty, zero, a letter after the digit, negative, and above the 64-bit limit: none may
        // pass as an id, and the earlier one has to come back.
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

// A guest knows the id and the public key of its host's world, and may host a false one with both.
TEST(OfflineIdentity, IsProvenOnlyToTheTrueHost) {
    GameWorld host, guest;
    host.Enter();
    SaveManager::CreateServer("Bay", true, false, Difficulty::Default);
    host.Host();
    ASSERT_TRUE(host.Until(GameWorld::IsPlaying));
    guest.Join();
    ASSERT_TRUE(guest.Until(GameWorld::IsPlaying));
    const std::string id = ServerSettings::WorldId(), key = ServerSettings::WorldKey();
    std::string secret = OfflineIdentity::SecretFor(id, key);
    EXPECT_EQ(OfflineIdentity::SecretFor(id, key), secret);
    EXPECT_NE(OfflineIdentity::SecretFor(id, PublicKeyOf(MakeSecret())), secret);
    EXPECT_EQ(OfflineIdentity::SecretFor(id, std::string(1000000, 'f')), "");

    std::string shown = ServerSettings::SealForHost(secret);
    host.Enter();
    EXPECT_EQ(ServerSettings::OpenAsHost(shown), secret);
    BadLink falseHost(Network::Port(), {}, 1); // it passes everything on to the true host
    GameWorld misled;
    misled.Enter();
    ConnectionManager::Instance->Port = falseHost.Port();
    misled.Join();
    ASSERT_TRUE(misled.Until([&] {
        falseHost.Pass();
        return GameWorld::IsPlaying();
    }));
    // The same secret sealed over the relayed connection must not open at the true host, though
    // the relay changes nothing.
    std::string passedOn = ServerSettings::SealForHost(secret);
    EXPECT_NE(passedOn, "");
    host.Enter();
    EXPECT_EQ(ServerSettings::OpenAsHost(passedOn), "");
    // The old key is kept and put back, so that the last check fails to open the seal because of
    // the new session and not because of the key.
    std::string trueKey = std::exchange(SaveManager::CurServerSave->Key, MakeSecret());
    EXPECT_EQ(ServerSettings::OpenAsHost(shown), "");
    SaveManager::CurServerSave->Key = trueKey;
    host.Leave();
    host.Host();
    ASSERT_TRUE(host.Until(GameWorld::IsPlaying));
    EXPECT_EQ(ServerSettings::OpenAsHost(shown), "") << "somebody who has heard it shows it again";
}

TEST(SteamFriends, NamePlayers) {
    GameWorld game;
    Preferences::SetString("Account.Name", "水手");
    EXPECT_EQ(SteamFriends::GetFriendPersonaName(SteamUser::GetSteamID()), "水手");
    EXPECT_EQ(SteamFriends::GetFriendPersonaName({5}), "Player 0005");
    LogCapture log;
    SteamFriends::ActivateGameOverlay("Friends");
    SteamFriends::ActivateGameOverlayInviteDialog({});
    // Comparing the whole log shows that two calls leave one line.
    EXPECT_EQ(log.Text(), "info: Steam friends is unavailable in the Steam-free build.\n");
}
