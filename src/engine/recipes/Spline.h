/*
 * Fills the gaps between given points with cubic curves that pass through each of them, treating a
 * T as a plain row of floats and blending every float on its own.
 */
#pragma once
#include "engine/math/Math.h"
#include <array>
#include <bit>
#include <vector>

// Adds points along a smooth curve through the given points. T must consist of floats only.
template<class T> std::vector<T> Smoothed(const std::vector<T>& given, int steps, bool closed = false) {
    using Floats = std::array<float, sizeof(T) / sizeof(float)>;
    size_t count = given.size();
    if (steps <= 1 || count < 2) return given;
    std::vector<T> out;
    auto at = [&](size_t i) {
        return std::bit_cast<Floats>(given[closed ? i % count : std::min(i, count - 1)]);
    };
    for (size_t i = 0; i < (closed ? count : count - 1); i++)
        for (int step = 0; step < steps; step++) {
            // Index 0 is handled apart because i - 1 would wrap round to a huge number.
            Floats before = at(i > 0    ? i - 1
                               : closed ? count - 1
                                        : 0),
                   a = at(i), b = at(i + 1), after = at(i + 2), mixed;
            float t = static_cast<float>(step) / static_cast<float>(steps), t2 = t * t, t3 = t2 * t;
            for (size_t f = 0; f < mixed.size(); f++) {
                float slopeA = (b[f] - before[f]) / 2, slopeB = (after[f] - a[f]) / 2;
                // With two points the slopes would be too small and bunch the new points near the
                // ends, so these are spread evenly.
                mixed[f] = count == 2 ? LerpUnclamped(a[f], b[f], t)
                                      : a[f] * (2 * t3 - 3 * t2 + 1) + slopeA * (t3 - 2 * t2 + t) +
                                            b[f] * (3 * t2 - 2 * t3) + slopeB * (t3 - t2);
            }
            out.push_back(std::bit_cast<T>(mixed));
        }
    // Each stretch stops one step before its end. Four points and 5 steps give 20 points when
    // closed, 16 when open.
    if (!closed) out.push_back(given.back());
    return out;
}
