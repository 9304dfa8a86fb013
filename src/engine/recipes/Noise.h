#pragma once
#include "engine/math/Vector.h"
#include <cstdint>

// Smooth random hills and valleys from about -1 to 1, each about 1 wide. The same for the same seed on every machine.
float Noise(Vec2 at, uint32_t seed);
float Noise(Vec3 at, uint32_t seed);
// The sum of several layers of noise, each half as wide and half as high as the one before.
float Noise(Vec2 at, uint32_t seed, int layers);

// A fixed random number from 0 to 1 for a cell.
float CellNoise(int x, int y, int z, uint32_t seed);
