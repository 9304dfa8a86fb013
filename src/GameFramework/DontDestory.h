#pragma once
#include "engine/scene/Component.h"

// Lets its object survive its scene.
class DontDestory : public Component {
    COMPONENT(DontDestory, Component)
protected:
    void OnStart() override;
};
