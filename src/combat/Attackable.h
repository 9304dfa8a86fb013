#pragma once
#include "engine/core/World.h"
#include "engine/math/Vector.h"
#include "engine/net/NetComponent.h"
#include <optional>

class Player;

// One hit by a shot, a blow, a thrown disc or an impact.
struct Attack {
    Vec3 Point, Direction;  // where the victim was hit, and which way the attack went
    Object* Part = nullptr; // of the victim; none: the whole
    Player* Attacker = nullptr;
    int Damage = 0;
    bool RangedHit = false;
    Vec3 Force = {}; // on an item's body in one step, in newtons
    // An animal shot, whose simulating peer names its own player as the attacker. Only players mind the difference.
    bool FromNpc = false;
};

// Whatever can be attacked: items, animals among them, players, and the opponents that a mode brings along. The one
// that a collider belongs to is found by `GetInParents<Attackable>()`.
class Attackable : public NetComponent {
    COMPONENT(Attackable, NetComponent)
public:
    // Opponents that are neither players nor items.
    static inline SessionStatic<std::vector<Ref<Attackable>>> Opponents;

    // Called on each peer that sees the attack. Only the attacker's own peer does harm; the others show and play
    // effects.
    virtual void LocalHit(const Attack& attack) = 0;
    // None for what needs no help with aiming, is dead, or fights on this player's side.
    virtual std::optional<Vec3> PlaceToAimAt() const { return {}; }
};
