#pragma once
#include "engine/scene/Component.h"

// Keeps its object when the scene is unloaded.
class DontDestory : public Component {
    COMPONENT(DontDestory, Component)
protected:
    void OnStart() override;
};
