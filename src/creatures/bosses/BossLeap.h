#pragma once
#include "creatures/StayWatch.h"

class Creature;
class Player;

// Brings a boss up to the players. An angler can pull a boss below a jetty, behind its rails or into the ground, where
// nobody could fight it. After a moment it leaps out and lands beside the nearest player.
class BossLeap {
public:
    // Call this in each step in which the boss is free. While it returns true, the boss is in the air and must not
    // steer. A boss without a foothold that stays in one place hangs in something, and also leaps. So does one that
    // something keeps farther from its victim than it can reach (m).
    bool Update(Creature& boss, bool hasFoothold, float reach);

private:
    void Leap(Creature& boss, const Player& player);

    StayWatch _stay;
    float _coveredSeconds = 0;
    double _landsAt = 0;
    Vec3 _lastPlace; // from where the boss leapt last
    int _leaps = 0;
};
