#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <optional>

class Label;

// Switches between seeing through the character's eyes and seeing the character, and says which of them comes next.
class ThirdPersonToggleUI : public Component, public PressHandler {
    COMPONENT(ThirdPersonToggleUI, Component)
protected:
    void OnLateFrame() override;
    void OnClick(const PointerEvent&) override;

private:
    Ref<Label> _label;
    std::optional<bool> _isThirdPerson; // as the label has it; keys switch it too
};
