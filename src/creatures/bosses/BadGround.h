#pragma once
#include "engine/math/Vector.h"
#include <vector>

class PlayerVitals;

// Spots on the ground that a boss has left. For a while they harm players who touch them. Only the host uses this.
class BadGround {
public:
    void Add(Vec3 spot, float seconds);
    float DistanceToLast(Vec3 place) const; // infinite when there is no spot
    // Called in each step.
    void Harm(float radius, void (PlayerVitals::*harm)());

private:
    struct Spot {
        Vec3 position;
        double until;
    };
    std::vector<Spot> _spots;
};
