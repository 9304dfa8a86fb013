#pragma once

// Functions for creatures that don't need the Creature class.
class CreatureUtils {
public:
    // A random weight compared with the standard weight, mostly close to 1. The same seed gives the same weight in the
    // same world.
    static float GetWeightWithStandardDeviation(int seed);
};
