#pragma once
#include "engine/math/Vector.h"

class Material;

// The two waves that a water material draws, for code that needs the height of the water.
class SeaWaves {
public:
    SeaWaves() = default;
    explicit SeaWaves(const Material& water);
    // Height above still water, for a surface of scale 1.
    double HeightAt(Vec3 place, double time) const;

private:
    struct Wave {
        Vec3 direction;
        float frequency = 0, speed = 0; // radians for each metre; radians a second
        float height = 0;
    };
    Wave _waves[2];
};
