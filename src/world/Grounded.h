#pragma once
#include "engine/scene/Component.h"

// Puts its object onto the ground of its island, as high above it as the scene says.
class Grounded : public Component {
    COMPONENT(Grounded, Component)
protected:
    void OnCreate() override;
};
