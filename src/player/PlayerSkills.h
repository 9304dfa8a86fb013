#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <limits>

// The feats of this peer's player that make a kill worth more: spins, quick aim, several kills in a row. Weapons and
// victims report shots and kills; spins are found here, on the object of the player's camera.
class PlayerSkills : public Component {
    COMPONENT(PlayerSkills, Component)
public:
    // Call this with each shot and punch, and the seconds until the next one is possible.
    static void OnAttack(float timeBetweenShots);
    static void OnADSChange(bool to); // the player begins or ends to aim down the sights
    static void OnKill(int toAdd);

    static bool RecentlyDid360();
    static bool NoScope();
    static bool QuickScope();
    static int Multikill(); // kills shortly before this one
    static bool Finally();  // the first kill after much shooting

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    static constexpr double Never = -std::numeric_limits<double>::infinity();
    struct Feats { // times of the last ones, in game time
        double fullCircle = Never, aimed = Never, stoppedAiming = Never, kill = Never, shot = Never;
        bool isAiming = false;
        int kills = 0;
        float firedSinceKill = 0; // seconds of fire
    };
    static inline SessionStatic<Feats> _feats;

    float _lastYaw = 0, _accumulatedYaw = 0; // degrees
    float _timeSinceLastTurn = 0;
};
