#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// The waters around the present island. A player who leaves them without the others gets a warning.
class IslandWarning : public Component {
    COMPONENT(IslandWarning, Component)
public:
    static inline SessionStatic<bool> IsLeaving{false}; // the local player has gone too far

protected:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};
