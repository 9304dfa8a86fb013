#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

// Switches between seeing through the character's eyes and seeing the character.
class ThirdPersonToggleUI : public Component, public PressHandler {
    COMPONENT(ThirdPersonToggleUI, Component)
protected:
    void OnClick(const PointerEvent&) override;
};
