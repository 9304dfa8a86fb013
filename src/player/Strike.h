#pragma once
#include "engine/physics/Physics.h"

class Player;

// A blow with a fist or a blade: what it meets before a player's eyes, and what that does to it. Every peer that sees the
// blow may carry it out; only the attacker's own does harm, the others hear it.
struct Strike {
    // Things first, for they are small; then people, walls and the boat. False when it meets nothing.
    static Hit Find(const Player& attacker, float range, float radius);
    // The force is what a thing is pushed with.
    static void Deal(const Hit& hit, Player& attacker, int damage, float force);
    // Of any attack, as this peer knows: with the attacker's favours and the session's settings.
    static int DamageBy(const Player* attacker, int damage);
};
