#include "creatures/CreatureUtils.h"
#include "core/GameInfo.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"

static constexpr float WeightDeviation = 0.15f, LeastWeight = 0.25f, MostWeight = 1.75f;

float CreatureUtils::GetWeightWithStandardDeviation(int seed) {
    Random random(static_cast<uint64_t>(seed) + static_cast<uint64_t>(*GameInfo::Seed));
    // Turns two evenly distributed numbers into a normally distributed one. The logarithm needs a number above 0.
    float distance = std::sqrt(-2 * std::log(1 - std::min(random.Float01(), 0.999999f)));
    float weight = 1 + distance * std::sin(2 * Pi * random.Float01()) * WeightDeviation;
    return std::clamp(weight, LeastWeight, MostWeight);
}
