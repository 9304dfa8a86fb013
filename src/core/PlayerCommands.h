#pragma once
#include "core/Appearance.h"
#include "engine/core/Ref.h"
#include "engine/net/Connection.h"

class Player;

// The host's answers to what clients ask for a player. A refused request changes nothing and gets no answer.
class PlayerCommands {
public:
    // False for places so far out that floats are too coarse.
    static bool IsInWorld(Vec3 place);
    // From where the host sees the player, or from where it last heard of the player, if that is nearer. After a pause of
    // the host these differ, and what a guest does meanwhile must count.
    static float DistanceOf(const Player& player, Vec3 place);
    // Whether a player reaches the place. The limits are generous, because messages may be late; the host's own player
    // needs none.
    static bool IsWithin(const Player& player, Vec3 place, float reach);
    // Metres. A shot can hit items 300 m away, which then fly further.
    static constexpr float HandReach = 10, ShotReach = 400;

    static void SpawnPlayer(Connection sender, Appearance appearance, uint64_t steamID,
                            const std::string& sealedSecret);
    static void TeleportPlayer(Ref<Player> player, Vec3 position, float yaw);
    static void UpdatePlayerPosRot(Ref<Player> player, Vec3 position, Vec2 rotation, bool onBoat,
                                   bool teleport, uint32_t tick);
    static void UpdatePlayerCrouching(Ref<Player> player, bool isCrouching);
    static void SetIsAfk(Ref<Player> player, bool isAfk, bool fromPause);
    static void SendFinishedTutorial(Ref<Player> player);
};
