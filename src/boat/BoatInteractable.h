#pragma once
#include "items/Interactable.h"

class Boat;

// The wheel: whoever uses it becomes the driver, once the players have the keys. It can be used while it is free and the
// player is aboard.
class BoatInteractable : public Interactable {
    COMPONENT(BoatInteractable, Interactable)
public:
    bool InteractableWhenHoldingItem() const override { return false; }
    void Hover() override;
    void UnHover() override;
    void Interact(Player* player) override;

protected:
    void OnCreate() override;

private:
    std::string HoverText() const;
    // To an island that is open already, with everything aboard, for looking at an ad.
    static bool CanTravelToIsland(bool previous);
    static void TryTravelByAd(bool previous);

    Ref<Boat> _boat;
    std::string _hoverText; // as it is shown; none while nobody looks
};
