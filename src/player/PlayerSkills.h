#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <limits>

// The feats of this peer's player for which a kill counts more: spins, quick aim, one kill after another. Weapons and
// kills tell of themselves; the spins it sees by itself, beside the player's camera.
class PlayerSkills : public Component {
    COMPONENT(PlayerSkills, Component)
public:
    // Each shot and punch, with the seconds until the next can follow.
    static void OnAttack(float timeBetweenShots);
    static void OnADSChange(bool to); // aims down the sights, or no longer
    static void OnKill(int toAdd);

    static bool RecentlyDid360();
    static bool NoScope();
    static bool QuickScope();
    static int Multikill(); // kills shortly before this one
    static bool Finally();  // after much fire

protected:
    void OnFrame() override;

private:
    static constexpr double Never = -std::numeric_limits<double>::infinity();
    struct Feats { // in seconds of game time
        double fullCircle = Never, aimed = Never, stoppedAiming = Never, kill = Never, shot = Never;
        bool isAiming = false;
        int kills = 0;
        float firedSinceKill = 0; // seconds of fire
    };
    static inline SessionStatic<Feats> _feats;

    float _lastYaw = 0, _accumulatedYaw = 0; // degrees
    float _timeSinceLastTurn = 0;
};
