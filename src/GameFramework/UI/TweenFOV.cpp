/*
 * Connects the tweener to the field of view of its companion camera, both ways.
 */
#include "GameFramework/UI/TweenFOV.h"
#include "engine/graphics/Camera.h"

namespace GameFramework {

FIELDS(TweenFOV, from, to)

float TweenFOV::value() const { return Companion<Camera>().Fov(); }

void TweenFOV::SetValue(float value) { Companion<Camera>().SetFov(value); }

} // namespace GameFramework
