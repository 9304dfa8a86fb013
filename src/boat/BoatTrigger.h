#pragma once
#include "engine/scene/Component.h"

class Boat;
class RigidbodySync;

// The space above a boat's deck. It knows what is in it, and tells the player and the items there that the boat carries
// them.
class BoatTrigger : public Component {
    COMPONENT(BoatTrigger, Component)
public:
    // The items found in the last complete physics step.
    const std::vector<Ref<RigidbodySync>>& ItemsOnBoat() const { return _itemsOnBoat; }
    bool Contains(Vec3 place) const;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnStep() override;
    // At once: in another step, a fast boat would be gone from below whoever has just got up or fallen aboard.
    void OnTriggerEnter(Collider& other) override { OnTriggerStay(other); }
    void OnTriggerStay(Collider& other) override;

private:
    void LetItemsGo();

    Ref<Boat> _boat;
    std::vector<Ref<RigidbodySync>> _itemsOnBoat, _itemsFound;
    bool _foundLocalPlayer = false;
};
