#include "engine/math/Random.h"
#include "engine/math/Math.h"

void Random::Seed(uint64_t seed) {
    _state = seed + 0x9e3779b97f4a7c15u;
    Next();
}

// The permuted congruential generator (PCG-XSH-RR).
uint32_t Random::Next() {
    uint64_t old = _state;
    _state = old * 6364136223846793005u + 1442695040888963407u;
    auto shifted = static_cast<uint32_t>(((old >> 18) ^ old) >> 27);
    auto turn = static_cast<uint32_t>(old >> 59);
    return (shifted >> turn) | (shifted << (-turn & 31));
}

int Random::Int(int min, int end) {
    if (end <= min) return min;
    auto range = static_cast<uint64_t>(int64_t{end} - min);
    return static_cast<int>(min + static_cast<int64_t>((Next() * range) >> 32));
}

float Random::Float(float min, float max) {
    return LerpUnclamped(min, max, static_cast<float>(Next() >> 8) / 16777215.0f);
}

Vec3 Random::InUnitSphere() {
    for (;;) {
        Vec3 p{Float(-1, 1), Float(-1, 1), Float(-1, 1)};
        if (p.SqrLength() <= 1) return p;
    }
}

Vec3 Random::OnUnitSphere() {
    for (;;) {
        Vec3 direction = InUnitSphere().Normalized();
        if (direction != Vec3::Zero) return direction;
    }
}
