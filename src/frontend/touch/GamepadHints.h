#pragma once
#include "engine/scene/Component.h"

// Names what the gamepad does while no button of the screen stands for it: drive the boat, and get up again.
class GamepadHints : public Component {
    COMPONENT(GamepadHints, Component)
protected:
    void OnFrame() override;

private:
    std::vector<Ref<Object>> _atWheel;
    Ref<Object> _whenCrouching; // a gamepad's press lasts until the next one
};
