#pragma once
#include "engine/math/Vector.h"
#include <vector>

class PlayerVitals;

// Spots that a boss has left on the ground. For a while they harm whoever stands in them. The host's.
class BadGround {
public:
    void Add(Vec3 spot, float seconds);
    float DistanceToLast(Vec3 place) const; // endless when there is none
    // For one step.
    void Harm(float radius, void (PlayerVitals::*harm)());

private:
    struct Spot {
        Vec3 position;
        double until;
    };
    std::vector<Spot> _spots;
};
