#pragma once
#include "economy/BoatPartPurchasable.h"

// Sells the radar for the boat.
class BoatRadarPurchasable : public BoatPartPurchasable {
    COMPONENT(BoatRadarPurchasable, BoatPartPurchasable)
protected:
    bool IsFitted(const Boat& boat) const override;
    void Order(Player& player) const override;
};
