#pragma once
#include "engine/math/Vector.h"
#include <array>
#include <cstdint>
#include <vector>

// Cuts an outline, which must not cross itself, into triangles. They are indices into the outline, and turn in its
// direction.
std::vector<std::array<uint32_t, 3>> Triangulate(const std::vector<Vec2>& outline);
