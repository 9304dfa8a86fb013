#pragma once
#include "engine/scene/Component.h"

// Moves its object onto the island's ground. The height in the scene counts from there.
class Grounded : public Component {
    COMPONENT(Grounded, Component)
protected:
    void OnCreate() override;
};
