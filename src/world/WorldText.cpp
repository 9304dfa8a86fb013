#include "world/WorldText.h"
#include "GameFramework/Chance.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Template.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"

FIELDS(WorldText, _text, _upMultiplier, _hoverTime, _scaleTime, _damageScaleTime, _damageUpMultiplier,
       _damageRandomRot, _inOutMultiplier, _rotOffset)

static constexpr float LargestInView = 0.08f; // size of the letters, in shares of the way to the eyes

void WorldText::Show(const std::string& text, float size, Vec3 place) {
    if (const Camera* camera = *GameInfo::CurCamera)
        size = std::min(size, LargestInView * Distance(camera->object.Position(), place));
    auto* shown = Instantiate(GameInfo::Instance->WorldTextTemplate, place, Quat())->Get<WorldText>();
    shown->SetText(text, size);
    shown->FloatAndRemoveAnimation();
}

void WorldText::SetText(const std::string& text, float size) {
    TextStyle style = _text->Style();
    style.size = size;
    _text->SetStyle(style);
    _text->SetText(text);
}

void WorldText::FaceCamera() {
    if (!GameInfo::CurCamera) return;
    Quat facing = Quat::Look(GameInfo::CurCamera->object.Forward());
    object.SetRotation(facing * Quat::AngleAxis(_rotOffset, Vec3::Forward));
}

void WorldText::FloatAndRemoveAnimation() {
    object.SetLocalScale({});
    Tween::Scale(&object, Vec3::One, _hoverTime * _inOutMultiplier).Ease(Ease::OutBack);
    Tween::Move(&object, object.Position() + Vec3::Up * _upMultiplier, _hoverTime).OnDone([this] {
        Vanish();
    });
}

void WorldText::Vanish() {
    Tween::Cancel(&object);
    float seconds = _hoverTime * _inOutMultiplier;
    Tween::Scale(&object, {}, seconds).Ease(Ease::InBack);
    Tween::Move(&object, object.Position() + Vec3::Up * (_upMultiplier * _inOutMultiplier), seconds)
        .OnDone([this] { Destroy(&object); });
}

void WorldText::DamageAnimation() {
    object.SetLocalScale({});
    _rotOffset = Chance->Float(-_damageRandomRot, _damageRandomRot);
    FaceCamera();
    Tween::Move(&object, object.Position() + object.Up() * _damageUpMultiplier, 2 * _damageScaleTime)
        .Ease(Ease::OutBack);
    Tween::Scale(&object, Vec3::One, _scaleTime).Ease(Ease::OutBack).OnDone([this] {
        Tween::Scale(&object, {}, _damageScaleTime).Ease(Ease::InQuad).OnDone([this] { Destroy(&object); });
    });
}

void WorldText::ScaleAnimation(bool scaleIn) {
    Tween::Cancel(&object);
    if (scaleIn) object.SetLocalScale({});
    Tween::Scale(&object, scaleIn ? Vec3::One : Vec3(), _scaleTime)
        .Ease(scaleIn ? Ease::OutBack : Ease::InBack);
}
