/*
 * Mixes the whole vector, then keeps the object's current value on the ignored axes, so other code
 * can change those.
 */
#include "GameFramework/UI/TweenVector.h"

namespace GameFramework {

FIELDS(TweenVector, from, to, ignoreX, ignoreY, ignoreZ)

void TweenVector::OnUpdate(float factor, bool) {
    Vec3 now = value(), next = Mix(factor);
    SetValue({ignoreX ? now.x : next.x, ignoreY ? now.y : next.y, ignoreZ ? now.z : next.z});
}

} // namespace GameFramework
