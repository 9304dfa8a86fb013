#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

// Tells PlayerMovement what the body touches: contacts are only reported on the body's own object.
class PlayerColDetector : public Component {
    COMPONENT(PlayerColDetector, Component)
public:
    Event<const Contact&> OnCollision; // once a physics step for each touched object

protected:
    void OnContactStay(const Contact& contact) override { OnCollision(contact); }
};
