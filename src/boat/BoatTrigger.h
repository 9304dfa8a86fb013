#pragma once
#include "engine/scene/Component.h"

class Boat;
class RigidbodySync;

// The room over a boat's deck: knows what is in it, and tells the player and the things there that the boat takes them
// along.
class BoatTrigger : public Component {
    COMPONENT(BoatTrigger, Component)
public:
    // As of the last complete physics step.
    const std::vector<Ref<RigidbodySync>>& ItemsOnBoat() const { return _itemsOnBoat; }
    bool Contains(Vec3 place) const;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnStep() override;
    void OnTriggerStay(Collider& other) override;

private:
    void LetItemsGo();

    Ref<Boat> _boat;
    std::vector<Ref<RigidbodySync>> _itemsOnBoat, _itemsFound;
    bool _foundLocalPlayer = false;
};
