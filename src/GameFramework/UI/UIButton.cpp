/*
 * Turns pointer and focus events into sounds, a color and a scale tween on one graphic. Hover and
 * UnHover each cancel the running tween before they start their own, so that two tweens never pull
 * at the same scale. The pointer can also move the focus to this button, and using it by key can
 * pass the focus on.
 */
#include "GameFramework/UI/UIButton.h"
#include "audio/AudioManager.h"
#include "engine/input/TextInput.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Control.h"

FIELDS(UIButton, SelectedColor, _selectOnShow, _selectOnPointerEnter, _effectOnGraphic, _selectOnSubmit)

static constexpr Color RestingColor{1, 1, 1, 0.75f};
static constexpr float EffectSeconds = 0.25f, HoverScale = 1.1f;

void UIButton::Focus(const Object* control) const {
    // With no object given, the focus stays where it is.
    if (control) Control::Focus(control->Get<Control>());
}

void UIButton::OnCreate() {
    if (auto* control = Get<Control>())
        control->OnUsed.Add(this, [] { AudioManager::PlayGlobalClip("Click", true); });
}

void UIButton::OnEnable() {
    if (_selectOnShow)
        Focus(&object);
    else if (_effectOnGraphic)
        _effectOnGraphic->SetColor(RestingColor);
}

void UIButton::OnDisable() {
    if (!_effectOnGraphic) return;
    Tween::Cancel(&_effectOnGraphic->object);
    // The canceled tween may have stopped half way, so the size is reset; otherwise the graphic
    // could reappear enlarged.
    _effectOnGraphic->object.SetLocalScale(Vec3::One);
}

void UIButton::OnPointerEnter(const PointerEvent&) {
    Hover();
    // While the player types, the mouse doesn't take the focus from the text field.
    if (_selectOnPointerEnter && !TextInput::IsActive()) Focus(&object);
}

void UIButton::OnKeyUse() { Focus(_selectOnSubmit); }

void UIButton::Hover() {
    AudioManager::PlayGlobalClip("Hover", true);
    if (!_effectOnGraphic) return;
    _effectOnGraphic->SetColor(SelectedColor);
    Tween::Cancel(&_effectOnGraphic->object);
    // OutBack swings a little beyond 1.1 before it settles there.
    Tween::Scale(&_effectOnGraphic->object, Vec3::One * HoverScale, EffectSeconds)
        .Ease(Ease::OutBack)
        .Unscaled();
}

void UIButton::UnHover() {
    if (!_effectOnGraphic) return;
    _effectOnGraphic->SetColor(RestingColor);
    Tween::Cancel(&_effectOnGraphic->object);
    Tween::Scale(&_effectOnGraphic->object, Vec3::One, EffectSeconds).Ease(Ease::OutQuart).Unscaled();
}
