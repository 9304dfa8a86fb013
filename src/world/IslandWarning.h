#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// The waters around the present island: who leaves them alone is told that the others stay behind.
class IslandWarning : public Component {
    COMPONENT(IslandWarning, Component)
public:
    // Show the warning to this device's player, or hide it.
    static inline Static<Event<bool>> OnToggle;

protected:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};
