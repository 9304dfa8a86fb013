#pragma once
#include "economy/Purchasable.h"
#include "frontend/LocalizationManager.h"

// Sells the radar for the boat.
class BoatRadarPurchasable : public Purchasable {
    COMPONENT(BoatRadarPurchasable, Purchasable)
public:
    Offer GetOffer(const Player&) const override;

protected:
    std::optional<int> ListPrice() const override { return _customCost; }
    std::string GoodsName() const override { return _radarNameLocalized.Text(); }
    void Order(Player& player) const override;

private:
    LocalizedString _radarNameLocalized;
    int _customCost = 0;
};
