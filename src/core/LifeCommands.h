#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"
#include "engine/net/Connection.h"

class DeadPlayer;
class Player;

// The host's answers to those who want the dead back.
class LifeCommands {
public:
    // Where the body lies; for the dead himself, and for who carries him.
    static void ResurrectPlayer(Connection sender, Ref<Player> player, Ref<DeadPlayer> deadPlayer);
    static void UpdateDeadPlayerResurrectPercent(Connection sender, Ref<DeadPlayer> deadPlayer,
                                                 float percent);
    // At the spawn point. When nobody is alive any more, everyone begins anew.
    static void RespawnPlayer(Connection sender, Ref<Player> player, Vec3 deathPos, Quat deathRot);
};
