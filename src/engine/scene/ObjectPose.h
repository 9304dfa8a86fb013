#pragma once
#include "engine/math/Pose.h"
#include "engine/scene/Object.h"

// Where an object is in the world, and how it is turned.
inline Pose PoseOf(const Object& object) { return {object.Position(), object.Rotation()}; }
