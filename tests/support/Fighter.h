#pragma once
#include "engine/core/Ref.h"
#include "support/PadPlayer.h"

class Creature;
struct Hit;

// Fights a boss with the gun in the player's hand, like somebody who knows the game but isn't quick.
class Fighter {
public:
    // A fighter who moves keeps the boss at a distance, steps aside and takes cover.
    Fighter(Creature& boss, bool moves);
    void Act(); // call this in each frame

    static bool FindGround(Vec3 place, Hit& ground); // false in the sea

private:
    static bool IsHidden(Vec3 from, Vec3 to);
    void Think(const Player& me); // looks for the best place around the player
    float ValueOf(Vec3 from, Vec3 way, bool wantsCover) const;

    PadPlayer _hands;
    Ref<Creature> _boss;
    bool _moves;
    Vec3 _seen, _way;
    double _thinksAt = 0;
};
