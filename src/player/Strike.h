#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"

class Object;
class Player;

// One blow with a fist or a blade. The attacker's peer chooses the target when the blow begins, and tells everybody.
// Each peer deals the blow to that target when the blow ends, even if the target has moved on. Only the attacker's own
// peer does harm, the others play the effects.
struct Strike {
    Ref<Object> Target; // an item, a player, the boat, an islander or the ground; none: nothing was in reach
    Vec3 Point;         // where the target is hit, relative to the target

    // Finds the target before a player's eyes. Prefers items, because they are small, to people, walls and the boat.
    // The blow ends `offset` metres before the surface, so that no fist sinks into it.
    static Strike Aim(const Player& attacker, float range, float radius, float offset);

    Vec3 WorldPoint() const;
    // `force`: on an item, in newtons in one step. Returns true if the blow hit the ground or the boat; the weapon
    // decides how that sounds.
    bool Deal(Player& attacker, int damage, float force) const;

    // The damage of any attack, with the attacker's buffs, which only the attacker's own peer knows, and the session's
    // settings.
    static int DamageBy(const Player* attacker, int damage);
};
