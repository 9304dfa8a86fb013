#pragma once
#include "engine/scene/Component.h"

class Picture;

// A frame around the control that a gamepad would press.
class FocusFrame : public Component {
    COMPONENT(FocusFrame, Component)
protected:
    void OnLateFrame() override;

private:
    Ref<Picture> _frame;
    float _margin = 14;
};
