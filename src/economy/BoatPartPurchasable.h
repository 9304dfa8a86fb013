#pragma once
#include "economy/Purchasable.h"
#include "texts/LocalizationManager.h"

class Boat;

// Sells something that the boat is fitted with, once.
class BoatPartPurchasable : public Purchasable {
    COMPONENT(BoatPartPurchasable, Purchasable)
public:
    Offer GetOffer(const Player&) const override;

protected:
    virtual bool IsFitted(const Boat&) const { return false; } // or something better
    std::optional<int> ListPrice() const override { return _customCost; }
    std::string GoodsName() const override { return _nameLocalized.Text(); }

    int _customCost = 0;

private:
    LocalizedString _nameLocalized;
};
