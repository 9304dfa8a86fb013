/*
 * Connects the tweener to the fill of its companion picture, for reading and writing.
 */
#include "GameFramework/UI/TweenFill.h"
#include "engine/ui/Picture.h"

namespace GameFramework {

FIELDS(TweenFill, from, to)

float TweenFill::value() const { return Companion<Picture>().Fill(); }

void TweenFill::SetValue(float value) { Companion<Picture>().SetFill(value); }

} // namespace GameFramework
