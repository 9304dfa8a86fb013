#pragma once
#include "GameFramework/UI/UIBase.h"

class Button;
class Label;
class Slider;

// Sliders for developers who tune how the view follows animals, while they play.
class AimAssistDebugPanel : public GameFramework::UIBase {
    COMPONENT(AimAssistDebugPanel, UIBase)
public:
    GameFramework::UILayer uiLayer() const override { return GameFramework::UILayer::Popup; }

protected:
    void OnCreate() override;
    void OnEnable() override; // shows what has changed in the meantime

private:
    Ref<Button> _closeButton;
    Ref<Slider> _sharpnessSlider, _maxSpeedSlider, _strengthSlider;
    Ref<Label> _sharpnessValue, _maxSpeedValue, _strengthValue;
};
