#pragma once
#include "core/Appearance.h"
#include "engine/core/Ref.h"
#include "engine/net/Connection.h"

class Player;

// The host's answers to what clients ask for a player. A refused request changes nothing and gets no answer.
class PlayerCommands {
public:
    // A client acts for its own players; the host's own client for everyone.
    static bool MayActFor(Connection sender, const Ref<Player>& player);
    // Farther away numbers lose their sense.
    static bool IsInWorld(Vec3 place);

    static void SpawnPlayer(Connection sender, Appearance appearance, uint64_t steamID);
    static void TeleportPlayer(Connection sender, Ref<Player> player, Vec3 position, float yaw);
    static void UpdatePlayerPosRot(Connection sender, Ref<Player> player, Vec3 position, Vec2 rotation,
                                   bool onBoat, bool teleport);
    static void UpdatePlayerCrouching(Connection sender, Ref<Player> player, bool isCrouching);
    static void SetIsAfk(Connection sender, Ref<Player> player, bool isAfk, bool fromPause);
    static void SendFinishedTutorial(Connection sender, Ref<Player> player);
};
