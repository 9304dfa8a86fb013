#include "hud/VitalBar.h"
#include "GameFramework/UI/Appear.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

FIELDS(VitalBar, _fill, _lag, _icon, _text, _group, _alarmColor, _alarmRange)

static constexpr float LagSeconds = 0.5f;
static constexpr float ShakeAngle = 12, ShakeSpeed = 9;

void VitalBar::OnCreate() { _isVisible = _group->Alpha() > 0; }

void VitalBar::SetPercent(float percent) {
    percent = Clamp01(percent);
    if (percent == _percent) return;
    _lagFrom = percent < _percent ? _lag->Fill() : percent;
    _lagSeconds = 0;
    _lag->SetFill(_lagFrom);
    _fill->SetFill(percent);
    _percent = percent;

    _alarm = 1 - SmoothStep(InverseLerp(_alarmRange.x, _alarmRange.y, percent));
    _icon->SetColor(Lerp(Color::White, _alarmColor, _alarm));
    if (_alarm == 0) _icon->object.SetLocalRotation(Quat());
}

void VitalBar::SetText(const std::string& text) { _text->SetText(text); }

void VitalBar::SetVisible(bool visible) {
    if (visible == _isVisible) return;
    object.SetActive(true);
    _isVisible = visible;
    Appear::Fade(_group, visible).OnDone([this] { object.SetActive(_isVisible); });
}

void VitalBar::OnFrame() {
    if (_lagSeconds < LagSeconds) {
        _lagSeconds = std::min(_lagSeconds + Time::Delta(), LagSeconds);
        _lag->SetFill(Lerp(_lagFrom, _percent, Eased(Ease::OutQuad, _lagSeconds / LagSeconds)));
    }
    if (_alarm == 0 || !_isVisible) return;
    auto swing = static_cast<float>(std::sin(Time::Now() * ShakeSpeed));
    _icon->object.SetLocalRotation(Quat::AngleAxis(swing * ShakeAngle * _alarm, Vec3::Forward));
}
