#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include <string>
#include <vector>

class Creature;
class Player;
struct Vec3;

// A reason why a kill is worth more, as shown to the killer, and how much more.
struct Bonus {
    std::string Name;
    float Worth;
};

// Finds out what was special about a kill. Runs on the killer's own peer, just before the last hit is counted. The
// lists begin with the best bonus.
class KillScoreCalculator {
public:
    using Bonuses = std::vector<Bonus>;

    static Bonuses GetMeleeBonuses(const Creature& creature);
    static Bonuses GetRangedBonuses(const Creature& creature, Vec3 hitPoint, int damage);
    static Bonuses GetMeleePlayerBonuses();
    static Bonuses GetRangedPlayerBonuses(const Player& hitPlayer, int damage);
    static Bonuses GetExplosionBonuses();

    static float GetMultiplier(const Bonuses& bonuses);

    // Raised for kills by a shot of this peer's player: one without any bonus; one without aiming, after a full turn.
    static inline Static<Event<>> OnNoobKill, On360NoScope;
};
