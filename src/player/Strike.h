#pragma once
#include "engine/physics/Physics.h"

class Player;

// A blow with a fist or a blade: finds what it hits before a player's eyes, and deals the hit. Every peer that sees the
// blow may call both; only the attacker's own peer does harm, the others play the effects.
struct Strike {
    // Prefers items, because they are small, to people, walls and the boat. False if the blow hits nothing.
    static Hit Find(const Player& attacker, float range, float radius);
    // `force`: on an item, in newtons in one step.
    static void Deal(const Hit& hit, Player& attacker, int damage, float force);
    // Of any attack: with the attacker's buffs, which only his own peer knows, and the settings of the session.
    static int DamageBy(const Player* attacker, int damage);
};
