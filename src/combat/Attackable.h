#pragma once
#include "engine/core/World.h"
#include "engine/math/Vector.h"
#include "engine/net/NetComponent.h"
#include <optional>

class Player;

// One hit by a shot, a blow, a thrown disc or an impact.
struct Attack {
    Vec3 Point, Direction;  // where the victim was hit, and which way the attack went
    Object* Part = nullptr; // the part of the victim that was hit; none: the victim as a whole
    Player* Attacker = nullptr;
    int Damage = 0;
    bool RangedHit = false;
    Vec3 Force = {}; // newtons on an item's body, for one step
    // True for an animal's shot. The peer that simulates the animal names its own player as the attacker, but that
    // player doesn't get the credit for a kill.
    bool FromNpc = false;
};

// Whatever can be attacked: items (animals too), players, and the opponents of a mode. `GetInParents<Attackable>()`
// finds the one that a collider belongs to.
class Attackable : public NetComponent {
    COMPONENT(Attackable, NetComponent)
public:
    // Attackable opponents that are neither players nor items.
    static inline SessionStatic<std::vector<Ref<Attackable>>> Opponents;

    // Called on each peer that sees the attack. Only on the attacker's own peer does it do harm; on the others it only
    // shows and plays effects.
    virtual void LocalHit(const Attack& attack) = 0;
    // Where aim assist should aim. None for things that need no aim assist, for the dead, and for allies of this
    // player.
    virtual std::optional<Vec3> PlaceToAimAt() const { return {}; }
};
