#pragma once
#include "engine/media/MeshData.h"
#include <map>

// The mesh as it looks when each of its bones is turned from its rest pose, around its own joint.
MeshData Posed(MeshData mesh, const std::map<std::string, Quat>& turns);
