#pragma once
#include "engine/scene/Component.h"

class Label;
class ScreenRect;

// A short message. Whenever it appears, its tweeners let it float up and fade.
class FloatingTipItem : public Component {
    COMPONENT(FloatingTipItem, Component)
public:
    void ShowTip(const std::string& message);
    // Moves the message up, so that the newer one can be read below it.
    void MakeRoom(const FloatingTipItem& newer);
    void Hide() { object.SetActive(false); }

protected:
    void OnFrame() override;

private:
    Ref<Label> tipText;
    Ref<ScreenRect> _bubble;
    float _height = 0, _lift = 0; // how far the bubble has moved up, and how far it should
};
