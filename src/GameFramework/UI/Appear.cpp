/*
 * Starts tweens on an object's scale or a group's alpha. PopUp and Fade return theirs, so that
 * callers can add to it.
 */
#include "GameFramework/UI/Appear.h"
#include "engine/scene/Object.h"
#include "engine/ui/Canvas.h"

Tween Appear::PopUp(Object* object, float seconds) {
    object->SetActive(true);
    // A Shrink that is still running would otherwise work against the growth.
    Tween::Cancel(object);
    object->SetLocalScale({});
    return Tween::Scale(object, Vec3::One, seconds).Ease(Ease::OutBack);
}

void Appear::Shrink(Object* object, float seconds) {
    Tween::Scale(object, {}, seconds).Ease(Ease::InBack).OnDone([object = Ref(object)] {
        object->SetActive(false);
    });
}

Tween Appear::Fade(const Ref<CanvasGroup>& group, float alpha, float seconds) {
    Tween::Cancel(&group->object);
    // Starts at the present alpha, so a fade that replaces another one doesn't jump.
    return Tween::Value(&group->object, group->Alpha(), alpha, seconds,
                        [group](float now) { group->SetAlpha(now); })
        .Ease(Ease::OutQuad);
}
