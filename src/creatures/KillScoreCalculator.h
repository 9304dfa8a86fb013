#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include <string>
#include <vector>

class Creature;
class Player;
struct Vec3;

// Why a kill counts more, as the killer is told, and how much.
struct Bonus {
    std::string Name;
    float Worth;
};

// Finds out what was special about a kill, on the killer's own peer in the moment of the last hit, before that counts.
// The lists begin with the best.
class KillScoreCalculator {
public:
    using Bonuses = std::vector<Bonus>;

    static Bonuses GetMeleeBonuses(const Creature& creature);
    static Bonuses GetRangedBonuses(const Creature& creature, Vec3 hitPoint, int damage);
    static Bonuses GetMeleePlayerBonuses();
    static Bonuses GetRangedPlayerBonuses(const Player& hitPlayer, int damage);
    static Bonuses GetExplosionBonuses();

    static float GetMultiplier(const Bonuses& bonuses);

    // Kills by a shot of this device's player: one without any bonus, and one from the hip after a full turn.
    static inline Static<Event<>> OnNoobKill, On360NoScope;
};
