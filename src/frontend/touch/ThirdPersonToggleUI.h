#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <optional>

class Label;

// Switches between first and third person. The label says what the next press switches to.
class ThirdPersonToggleUI : public Component, public PressHandler {
    COMPONENT(ThirdPersonToggleUI, Component)
protected:
    void OnLateFrame() override;
    void OnClick(const PointerEvent&) override;

private:
    Ref<Label> _label;
    std::optional<bool> _isThirdPerson; // what the label was written for; keys switch the view, too
};
