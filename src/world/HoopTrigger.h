#pragma once
#include "engine/scene/Component.h"

// A ring at the volcano. Lava applauds the shrimp that jumps through it.
class HoopTrigger : public Component {
    COMPONENT(HoopTrigger, Component)
protected:
    void OnTriggerEnter(Collider& other) override;
};
