#pragma once
#include "engine/scene/Component.h"

// The waters around the present island: who leaves them alone is told that the others stay behind.
class IslandWarning : public Component {
    COMPONENT(IslandWarning, Component)
protected:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};
