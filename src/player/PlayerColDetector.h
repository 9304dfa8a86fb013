#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

// Tells the movement what the body touches, which lies on an object of its own.
class PlayerColDetector : public Component {
    COMPONENT(PlayerColDetector, Component)
public:
    Event<const Contact&> OnCollision; // in each step for each thing touched

protected:
    void OnContactStay(const Contact& contact) override { OnCollision(contact); }
};
