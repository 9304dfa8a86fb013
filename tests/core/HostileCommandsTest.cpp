#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "engine/core/Log.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

// Any process of the device can join and say anything. `host` is the host's player, `own` the sender's.
struct HostileCommand {
    const char* name;
    void (*send)(Server& server, Ref<Player> host, Ref<Player> own);
};

static constexpr float Nan = std::numeric_limits<float>::quiet_NaN();
static constexpr float Infinite = std::numeric_limits<float>::infinity();

static const HostileCommand commands[] = {
    {"a second player", [](Server& s, auto, auto) { s.SpawnPlayer({}, 1); }},
    {"a player as the host", [](Server& s, auto host, auto) { s.SpawnPlayer({}, host->SteamID()); }},
    {"teleport another",
     [](Server& s, auto host, auto) {
         s.TeleportPlayer(host, {1, 2, 3}, 4);
     }},
    {"teleport none",
     [](Server& s, auto, auto) {
         s.TeleportPlayer({}, {1, 2, 3}, 4);
     }},
    {"teleport to nowhere",
     [](Server& s, auto, auto own) {
         s.TeleportPlayer(own, {Nan, 0, 0}, Infinite);
     }},
    {"move another",
     [](Server& s, auto host, auto) {
         s.UpdatePlayerPosRot(host, {9, 9, 9}, {}, false, true);
     }},
    {"move none",
     [](Server& s, auto, auto) {
         s.UpdatePlayerPosRot({}, {9, 9, 9}, {}, true, true);
     }},
    {"move nowhere",
     [](Server& s, auto, auto own) {
         s.UpdatePlayerPosRot(own, {0, Infinite, 0}, {Nan, 0}, false, false);
     }},
    {"crouch another", [](Server& s, auto host, auto) { s.UpdatePlayerCrouching(host, true); }},
    {"crouch none", [](Server& s, auto, auto) { s.UpdatePlayerCrouching({}, true); }},
    {"another is away", [](Server& s, auto host, auto) { s.SetIsAfk(host, true, false); }},
    {"none is away", [](Server& s, auto, auto) { s.SetIsAfk({}, true, true); }},
    {"another has learnt it", [](Server& s, auto host, auto) { s.SendFinishedTutorial(host); }},
    {"none has learnt it", [](Server& s, auto, auto) { s.SendFinishedTutorial({}); }},
};

// Everything that the host knows and that commands may change.
static std::string DescribeWorld() {
    SaveManager::SaveServer(true);
    ServerSaveObject world = **SaveManager::CurServerSave;
    world.LastSave = 0;
    world.Playtime = 0;
    std::string text = WriteJson(world);
    for (const Ref<Player>& player : *PlayerManager::Players) {
        Vec3 at = player->Position();
        text += Format("\n{} at {} {} {}{}{}", player->SteamID(), at.x, at.y, at.z,
                       player->IsCrouching() ? " crouching" : "", player->IsAfk() ? " away" : "");
    }
    return text;
}

TEST(HostileCommands, ChangeNothing) {
    GameWorld host, guest;
    host.Enter();
    ASSERT_TRUE(SaveManager::CreateServer("world", false, false, Difficulty::Hard));
    host.Host();
    ASSERT_TRUE(host.Until([] { return static_cast<bool>(Player::LocalPlayer); }));
    guest.Join();
    ASSERT_TRUE(guest.Until([] { return Player::LocalPlayer && PlayerManager::OtherPlayers->size() == 1; }));
    host.Run(1); // they have found their feet
    std::string before = DescribeWorld();
    for (const HostileCommand& command : commands) {
        guest.Enter();
        command.send(**Server::Instance, PlayerManager::OtherPlayers->front(), *Player::LocalPlayer);
        guest.Run(0.1f);
        host.Enter();
        EXPECT_EQ(DescribeWorld(), before) << command.name;
    }
}
