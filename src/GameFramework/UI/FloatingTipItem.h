#pragma once
#include "engine/scene/Component.h"

class Label;
class ScreenRect;

// One short message. Its tweeners let it float up and fade whenever it appears.
class FloatingTipItem : public Component {
    COMPONENT(FloatingTipItem, Component)
public:
    void ShowTip(const std::string& message);
    // Moves up what it shows, so that a newer one below can be read.
    void MakeRoom(const FloatingTipItem& newer);
    void Hide() { object.SetActive(false); }

protected:
    void OnFrame() override;

private:
    Ref<Label> tipText;
    Ref<ScreenRect> _bubble;
    float _height = 0, _lift = 0; // of the bubble: now, and where it is on its way to
};
