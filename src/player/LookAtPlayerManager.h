#pragma once
#include "engine/scene/Component.h"

// Keeps objects in the world, like texts, upright and turned to the player's view.
class LookAtPlayerManager : public Component {
    COMPONENT(LookAtPlayerManager, Component)
protected:
    void OnLateFrame() override;

private:
    std::vector<Ref<Object>> _lookAtPlayerObjects;
};
