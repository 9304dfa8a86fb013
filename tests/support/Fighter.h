#pragma once
#include "engine/core/Ref.h"
#include "support/PadPlayer.h"
#include <vector>

class Creature;
struct Hit;

// Fights a boss with the gun in the player's hand, like somebody who knows the game but isn't quick: notices late what
// the boss does, misses more while running, keeps no exact distance, and doesn't see what is behind.
class Fighter : public Tracked {
public:
    // A fighter who moves keeps the boss at a distance, steps aside and takes cover.
    Fighter(Creature& boss, bool moves);
    void Act(); // call this in each frame

    static bool FindGround(Vec3 place, Hit& ground); // false in the sea

private:
    static bool IsHidden(Vec3 from, Vec3 to);
    void SeeLanding(uint8_t projectileType, Vec3 place);
    void ChooseDistance(const Player& me);
    void Think(const Player& me); // looks for the best place around the player
    float ValueOf(Vec3 from, Vec3 way, bool wantsCover) const;
    float DangerOf(Vec3 from, Vec3 way) const;

    PadPlayer _hands;
    Ref<Creature> _boss;
    bool _moves;
    Vec3 _seen, _seenVelocity; // of the boss, as far as the fighter has noticed
    Vec3 _way;                 // none: the fighter stands
    float _bossSize = 0, _distance = 0;
    std::vector<Vec3> _lavaPools;
    int _health = 0; // at the last thought
    double _thinksAt = 0, _choosesAt = 0, _runsUntil = 0;
};
