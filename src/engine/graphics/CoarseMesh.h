#pragma once
// For the sources of this folder only.

#include "engine/media/MeshData.h"

// Adds the triangles of a mesh, seen from so far away that points within one cell look like one. Returns how many
// indices were added.
size_t AddCoarse(const MeshData& mesh, float cell, std::vector<MeshData::Vertex>& vertices,
                 std::vector<uint32_t>& indices);
