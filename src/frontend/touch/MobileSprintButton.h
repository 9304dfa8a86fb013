#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

class Label;
class Picture;

// Switches sprinting on and off, and shows whether it is on.
class MobileSprintButton : public Component, public PressHandler {
    COMPONENT(MobileSprintButton, Component)
protected:
    void OnFrame() override;
    void OnDisable() override;
    void OnClick(const PointerEvent&) override;

private:
    Ref<Picture> _background;
    Ref<Label> _label;
    Color _normalColor, _highlightColor;
    bool _displayed = false;
};
