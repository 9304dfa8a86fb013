/*
 * Reads and writes the position in the space that worldSpace selects, the same for both
 * directions.
 */
#include "GameFramework/UI/TweenPosition.h"

namespace GameFramework {

FIELDS(TweenPosition, worldSpace)

TweenPosition* TweenPosition::BeginInWorld(Object& object, float duration, Vec3 to) {
    // Set before Begin, because value() and SetValue depend on it.
    Of<TweenPosition>(object).worldSpace = true;
    return Begin<TweenPosition>(object, duration, to);
}

Vec3 TweenPosition::value() const { return worldSpace ? object.Position() : object.LocalPosition(); }

void TweenPosition::SetValue(Vec3 value) {
    worldSpace ? object.SetPosition(value) : object.SetLocalPosition(value);
}

} // namespace GameFramework
