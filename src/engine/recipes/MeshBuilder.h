#pragma once
#include "engine/media/MeshData.h"

struct MeshRecipe;

// Puts the parts of a recipe together: places, colors, normals, bones, and the shade in corners.
// `file` is for its complaints.
MeshData Assemble(const MeshRecipe& recipe, std::string_view file);
