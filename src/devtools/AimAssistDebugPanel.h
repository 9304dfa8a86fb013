#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;
class Label;
class Slider;

// Sliders for developers who tune how the view follows animals, while they play.
class AimAssistDebugPanel : public Component {
    COMPONENT(AimAssistDebugPanel, Component)
public:
    static void Toggle();

protected:
    void OnCreate() override;
    void OnEnable() override; // shows what has changed in the meantime

private:
    static inline Static<Ref<AimAssistDebugPanel>> _instance;

    Ref<Button> _closeButton;
    Ref<Slider> _sharpnessSlider, _maxSpeedSlider, _strengthSlider;
    Ref<Label> _sharpnessValue, _maxSpeedValue, _strengthValue;
};
