#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"

class Creature;
class DeadPlayer;
class Player;

// The host's answers to those who want the dead back, and to who eats.
class LifeCommands {
public:
    // Where the body lies; for the dead himself, and for who carries him.
    static void ResurrectPlayer(Ref<Player> player, Ref<DeadPlayer> deadPlayer);
    static void UpdateDeadPlayerResurrectPercent(Ref<DeadPlayer> deadPlayer, float percent);
    // At the spawn point. When nobody is alive any more, everyone begins anew.
    static void RespawnPlayer(Ref<Player> player, Vec3 deathPos, Quat deathRot);

    // Meals: everyone sees them, and their end feeds.
    static void ToggleEatCreature(Ref<Player> player, bool isEating);
    static void FinishEatingCreature(Ref<Creature> creature, Ref<Player> player);
};
