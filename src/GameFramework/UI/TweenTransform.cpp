/*
 * Mixes a start and an end place at each update. Both objects are read anew each time, so they may
 * move meanwhile.
 */
#include "GameFramework/UI/TweenTransform.h"
#include "engine/math/Math.h"

namespace GameFramework {

FIELDS(TweenTransform, from, to, parentWhenFinished)

TweenTransform::Place TweenTransform::PlaceOf(const Object& object) {
    return {object.Position(), object.Rotation(), object.LocalScale()};
}

void TweenTransform::SetEnd(Object* end) {
    from = nullptr;
    to = end;
    // Makes the next update start from wherever the object is by then.
    _begin.reset();
}

void TweenTransform::OnUpdate(float factor, bool isFinished) {
    if (!to) return;
    // Stored once, since the updates themselves move the object away from its start.
    if (!_begin) _begin = PlaceOf(object);
    Place begin = from ? PlaceOf(*from) : *_begin, end = PlaceOf(*to);
    object.SetPose(LerpUnclamped(begin.position, end.position, factor),
                   Slerp(begin.rotation, end.rotation, factor));
    object.SetLocalScale(LerpUnclamped(begin.scale, end.scale, factor));
    if (parentWhenFinished && isFinished) object.SetParent(to);
}

} // namespace GameFramework
