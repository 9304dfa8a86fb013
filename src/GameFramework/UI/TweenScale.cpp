/*
 * Reads and writes the object's local scale for the vector tweener.
 */
#include "GameFramework/UI/TweenScale.h"

namespace GameFramework {

FIELDS(TweenScale)

Vec3 TweenScale::value() const { return object.LocalScale(); }

void TweenScale::SetValue(Vec3 value) { object.SetLocalScale(value); }

} // namespace GameFramework
