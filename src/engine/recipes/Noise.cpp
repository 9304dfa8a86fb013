/*
 * Turns a place and a seed into repeatable random values. CellNoise hashes the corners of a grid,
 * the 2D and 3D forms of Noise blend the corners around a place, and the form with layers adds up
 * turned copies of the 2D one. Nothing is kept between calls.
 */
#include "engine/recipes/Noise.h"
#include "engine/math/Math.h"

float CellNoise(int x, int y, int z, uint32_t seed) {
    uint32_t h = seed * 0x9E3779B1u ^ static_cast<uint32_t>(x) * 0x85EBCA77u ^
                 static_cast<uint32_t>(y) * 0xC2B2AE3Du ^ static_cast<uint32_t>(z) * 0x27D4EB2Fu;
    h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
    h = (h ^ (h >> 12)) * 0x297A2D39u;
    h ^= h >> 15;
    // A float holds 24 bits exactly, so the result runs from 0 to 1 with both ends included.
    return static_cast<float>(h >> 8) / 16777215.0f;
}

float Noise(Vec3 at, uint32_t seed) {
    // Rounding down instead of towards 0 keeps the part positive: -0.25 lies in cell -1 with part
    // 0.75.
    Vec3 floor{std::floor(at.x), std::floor(at.y), std::floor(at.z)}, part = at - floor;
    Vec3 t{SmoothStep(part.x), SmoothStep(part.y), SmoothStep(part.z)};
    int x = ToInt(floor.x), y = ToInt(floor.y), z = ToInt(floor.z);
    auto row = [&](int dy, int dz) {
        return LerpUnclamped(CellNoise(x, y + dy, z + dz, seed), CellNoise(x + 1, y + dy, z + dz, seed), t.x);
    };
    float near = LerpUnclamped(row(0, 0), row(1, 0), t.y), far = LerpUnclamped(row(0, 1), row(1, 1), t.y);
    return LerpUnclamped(near, far, t.z) * 2 - 1;
}

float Noise(Vec2 at, uint32_t seed) {
    float x = std::floor(at.x), y = std::floor(at.y), tx = SmoothStep(at.x - x), ty = SmoothStep(at.y - y);
    int ix = static_cast<int>(x), iy = static_cast<int>(y);
    float low = LerpUnclamped(CellNoise(ix, iy, 0, seed), CellNoise(ix + 1, iy, 0, seed), tx);
    float high = LerpUnclamped(CellNoise(ix, iy + 1, 0, seed), CellNoise(ix + 1, iy + 1, 0, seed), tx);
    return LerpUnclamped(low, high, ty) * 2 - 1;
}

float Noise(Vec2 at, uint32_t seed, int layers) {
    // Three layers are divided by 1 + 0.5 + 0.25 = 1.75, which keeps the range of a single one.
    // There must be at least one layer, or this divides 0 by 0.
    float sum = 0, height = 1, total = 0;
    for (int i = 0; i < layers; i++) {
        sum += Noise(at, seed + static_cast<uint32_t>(i)) * height;
        total += height;
        // Each layer is turned, so that the grids of the layers don't lie in line.
        at = Vec2{at.x * 1.6f - at.y * 1.2f, at.x * 1.2f + at.y * 1.6f};
        height /= 2;
    }
    return sum / total;
}
