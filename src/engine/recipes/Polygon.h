#pragma once
#include "engine/math/Vector.h"
#include <array>
#include <cstdint>
#include <vector>

// The triangles of an outline without crossings, as indices into it; they go round the way the outline does.
std::vector<std::array<uint32_t, 3>> Triangulate(const std::vector<Vec2>& outline);
