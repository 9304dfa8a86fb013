#pragma once
#include "engine/scene/Component.h"

// Keeps things upright and turned the way the player looks, like texts in the world.
class LookAtPlayerManager : public Component {
    COMPONENT(LookAtPlayerManager, Component)
protected:
    void OnLateFrame() override;

private:
    std::vector<Ref<Object>> _lookAtPlayerObjects;
};
