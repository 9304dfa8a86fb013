#include "devtools/AimAssistDebugPanel.h"
#include "engine/core/Format.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "player/Player.h"
#include "player/PlayerAimAssist.h"

FIELDS(AimAssistDebugPanel, _closeButton, _sharpnessSlider, _maxSpeedSlider, _strengthSlider, _sharpnessValue,
       _maxSpeedValue, _strengthValue)

static constexpr const char *Sharpness = "{0:F1}", *MaxSpeed = "{0:F0}", *Strength = "{0:F2}";

void AimAssistDebugPanel::OnCreate() {
    SetCloseBtn(*_closeButton);
    auto follow = [this](Slider& slider, Label& value, const char* format, void (*set)(float)) {
        slider.OnChanged.Add(this, [&value, format, set](float to) {
            set(to);
            value.SetText(Format(format, to));
        });
    };
    follow(*_sharpnessSlider, *_sharpnessValue, Sharpness, &PlayerAimAssist::SetTrackingSharpness);
    follow(*_maxSpeedSlider, *_maxSpeedValue, MaxSpeed, &PlayerAimAssist::SetMaxRotationSpeed);
    follow(*_strengthSlider, *_strengthValue, Strength, &PlayerAimAssist::SetStrength);
}

void AimAssistDebugPanel::OnEnable() {
    const Player* player = *Player::LocalPlayer;
    if (!player) return;
    const auto& aim = *player->object.GetInChildren<PlayerAimAssist>();
    auto show = [](Slider& slider, Label& value, const char* format, float now) {
        slider.SetValueSilently(now);
        value.SetText(Format(format, now));
    };
    show(*_sharpnessSlider, *_sharpnessValue, Sharpness, aim.TrackingSharpness());
    show(*_maxSpeedSlider, *_maxSpeedValue, MaxSpeed, aim.MaxRotationSpeed());
    show(*_strengthSlider, *_strengthValue, Strength, PlayerAimAssist::Strength());
}
