/*
 * Turns the object by mixing either Euler angles or quaternions.
 */
#include "GameFramework/UI/TweenRotation.h"

namespace GameFramework {

FIELDS(TweenRotation, from, to, quaternionLerp)

Vec3 TweenRotation::value() const { return object.LocalRotation().ToEuler(); }

void TweenRotation::SetValue(Vec3 value) { object.SetLocalRotation(Quat::Euler(value)); }

void TweenRotation::OnUpdate(float factor, bool isFinished) {
    if (!quaternionLerp) return TweenBetween::OnUpdate(factor, isFinished);
    // From 0 to 270 degrees about one axis, this turns 90 degrees backwards instead of 270
    // forwards.
    object.SetLocalRotation(Slerp(Quat::Euler(from), Quat::Euler(to), factor));
}

} // namespace GameFramework
