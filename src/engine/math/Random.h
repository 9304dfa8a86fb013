#pragma once
#include "engine/math/Vector.h"
#include <cstdint>

// Random numbers that are the same for the same seed on every machine.
class Random {
public:
    explicit Random(uint64_t seed = 0) { Seed(seed); }

    void Seed(uint64_t seed);
    uint32_t Next();
    // At least `min`, less than `end`; `min` when the range is empty.
    int Int(int min, int end);
    // A number from `min` to `max`, both included.
    float Float(float min, float max);
    float Float(Vec2 range) { return Float(range.x, range.y); }
    float Float01() { return Float(0, 1); }
    bool Chance(float probability) { return Float01() < probability; }
    Vec3 InUnitSphere();
    Vec3 OnUnitSphere();

private:
    uint64_t _state = 0;
};
