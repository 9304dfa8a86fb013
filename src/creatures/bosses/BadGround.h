#pragma once
#include "engine/math/Vector.h"
#include <optional>
#include <vector>

class PlayerVitals;

// Spots on the ground that a boss has left. For a while they harm players who touch them. Only the host uses this.
class BadGround {
public:
    void Add(Vec3 spot, float seconds);
    float DistanceToLast(Vec3 place) const; // over ground; infinite before the first spot
    // Called in each step.
    void Harm(float radius, void (PlayerVitals::*harm)());

private:
    struct Spot {
        Vec3 position;
        double until;
    };
    std::vector<Spot> _spots;
    std::optional<Vec3> _last; // may be harmless by now
};
