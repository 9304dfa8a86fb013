#pragma once

// What creatures have in common, but not their class.
class CreatureUtils {
public:
    // How heavy one is compared with its kind: mostly near 1. The same for the same number in the same world.
    static float GetWeightWithStandardDeviation(int seed);
};
