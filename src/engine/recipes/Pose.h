#pragma once
#include "engine/media/MeshData.h"
#include <map>

// The mesh as it looks when its bones are turned against their rest, each around its own joint.
MeshData Posed(MeshData mesh, const std::map<std::string, Quat>& turns);
