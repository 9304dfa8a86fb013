#pragma once
#include "engine/scene/Component.h"

class CanvasGroup;

// Shows the player how loud the own voice is. Only for sessions over an online store: on one device, friends hear each
// other anyway.
class VoiceUI : public Component {
    COMPONENT(VoiceUI, Component)
public:
    void SetVoiceVolume(float vol); // decibels

protected:
    void OnCreate() override;

private:
    Ref<CanvasGroup> _audioInputGroup;
    Ref<Object> _audioVolRect;
    bool _isHidingVoiceVolume = true;
};
