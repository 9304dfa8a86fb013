#pragma once
#include "engine/media/MeshData.h"

struct MeshRecipe;

// Makes one mesh from the parts of a recipe, with colors, normals, bones, and the shade in corners. `file` is its name
// in error messages.
MeshData Assemble(const MeshRecipe& recipe, std::string_view file);
