#pragma once
#include "engine/scene/Component.h"

// A ring at the volcano. When a shrimp jumps through the ring, lava splashes up.
class HoopTrigger : public Component {
    COMPONENT(HoopTrigger, Component)
protected:
    void OnTriggerEnter(Collider& other) override;
};
