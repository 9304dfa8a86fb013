/*
 * Whenever the object is enabled, sets the listed parts to full scale or to position zero at once,
 * skipping empty references. AnimLeftOut isn't part of this; AnimRightIn or the next OnEnable
 * undoes it.
 */
#include "GameFramework/UI/AnimationUIRect.h"
#include "engine/scene/Methods.h"
#include "engine/ui/ScreenRect.h"

namespace GameFramework {

FIELDS(AnimationUIRect, rectAnimScale, rectAnimRight, rectAnimLeft, rectAnimTop, rectAnimBot)
METHODS(AnimationUIRect, AnimScaleIn, AnimRightIn, AnimLeftIn, AnimTopIn, AnimBotIn, AnimLeftOut)

static constexpr float OutOfSight = 1500; // units of the screen

void AnimationUIRect::OnEnable() {
    AnimScaleIn();
    AnimRightIn();
    AnimLeftIn();
    AnimTopIn();
    AnimBotIn();
}

void AnimationUIRect::AnimScaleIn() {
    for (const Ref<ScreenRect>& rect : rectAnimScale)
        if (rect) rect->object.SetLocalScale(Vec3::One);
}

void AnimationUIRect::PutBack(const Rects& rects) {
    for (const Ref<ScreenRect>& rect : rects)
        if (rect) rect->SetPosition({});
}

void AnimationUIRect::AnimLeftOut() {
    // Counts from the present place: two calls move a part 3000 units, and a single PutBack still
    // undoes both.
    for (const Ref<ScreenRect>& rect : rectAnimRight)
        if (rect) rect->SetPosition(rect->Position() - Vec2{OutOfSight, 0});
}

} // namespace GameFramework
