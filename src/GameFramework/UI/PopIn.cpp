#include "GameFramework/UI/PopIn.h"
#include "engine/scene/Tween.h"

FIELDS(PopIn, _from, _seconds)

void PopIn::OnEnable() {
    object.SetLocalScale(Vec3::One * _from);
    Tween::Scale(&object, Vec3::One, _seconds).Ease(Ease::OutBack).Unscaled();
}

void PopIn::OnDisable() {
    Tween::Cancel(&object);
    object.SetLocalScale(Vec3::One);
}
