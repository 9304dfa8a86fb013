#pragma once
#include "items/Interactable.h"

class Boat;

// The boat's wheel. Once the players have the keys, a player who uses the wheel becomes the driver. That works while
// there is no driver and the player is aboard.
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
    // Who looks at an ad travels to an island that is open already, with everything aboard.
    static bool CanTravelToIsland(bool previous);
    static void TryTravelByAd(bool previous);

    Ref<Boat> _boat;
    std::string _hoverText; // as it is shown; empty while the player doesn't look at the wheel
};
