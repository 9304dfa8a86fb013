#pragma once
#include "core/DamageType.h"
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include "engine/net/Connection.h"

class Player;

// The host's answers to what clients say about fights. Whoever sees a hit reports it; a refused report changes nothing.
class CombatCommands {
public:
    // Without an attacker: by a creature, a fall or the sea.
    static void HitPlayer(Connection sender, Ref<Player> player, int damage, Vec3 force, Vec3 position,
                          DamageType type, Ref<Player> playerWhoHit);
};
