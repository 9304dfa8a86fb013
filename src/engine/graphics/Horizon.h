#pragma once
// For the sources of this folder only.

#include "engine/math/Vector.h"
#include <bitset>
#include <vector>

class Hills;

// How high hills rise around a viewer, to find what they hide.
class Horizon {
public:
    void LookAround(Vec3 viewer, const std::vector<Hills*>& hills);
    // Whether all of an upright cylinder is hidden.
    bool Hides(Vec3 center, float radius, float top) const;

private:
    static constexpr int Rays = 256, Steps = 64;
    // The steepest look from the viewer to a hill, within the distance of each step.
    using Ray = float[Steps];

    void Measure(int ray) const;

    Vec3 _viewer;
    const std::vector<Hills*>* _hills = nullptr; // none: nothing is hidden
    mutable Ray _rays[Rays];                     // measured when they are first asked for
    mutable std::bitset<Rays> _isMeasured;
};
