/*
 * Connects the tweener to the flat height of its companion camera, for reading and writing.
 */
#include "GameFramework/UI/TweenOrthoSize.h"
#include "engine/graphics/Camera.h"

namespace GameFramework {

FIELDS(TweenOrthoSize, from, to)

float TweenOrthoSize::value() const { return Companion<Camera>().FlatHeight(); }

void TweenOrthoSize::SetValue(float value) { Companion<Camera>().SetFlat(value); }

} // namespace GameFramework
