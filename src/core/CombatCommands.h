#pragma once
#include "core/DamageType.h"
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include "engine/net/Connection.h"

class Creature;
class Item;
class Player;

// The host's answers to what clients say about fights. Whoever sees a hit reports it; a refused report changes nothing.
class CombatCommands {
public:
    // Without an attacker: by a creature, a fall or the sea.
    static void HitPlayer(Connection sender, Ref<Player> player, int damage, Vec3 force, Vec3 position,
                          DamageType type, Ref<Player> playerWhoHit);
    static void HitCreature(Connection sender, Ref<Creature> creature, Ref<Player> playerWhoHit, int damage,
                            Vec3 hitPoint, Vec3 dir);
    // The killer's peer tells how much more the kill is worth.
    static void SetItemMultiplier(Connection sender, Ref<Item> item, float multiplier);
};
