#include "GameFramework/UI/TweenPosition.h"

namespace GameFramework {

FIELDS(TweenPosition, worldSpace)

Vec3 TweenPosition::value() const { return worldSpace ? object.Position() : object.LocalPosition(); }

void TweenPosition::SetValue(Vec3 value) {
    worldSpace ? object.SetPosition(value) : object.SetLocalPosition(value);
}

} // namespace GameFramework
