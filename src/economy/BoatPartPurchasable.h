#pragma once
#include "economy/Purchasable.h"
#include "texts/LocalizedString.h"

class Boat;

// Sells a part for the boat, once in each world.
class BoatPartPurchasable : public Purchasable {
    COMPONENT(BoatPartPurchasable, Purchasable)
public:
    Offer GetOffer(const Player&) const override;

protected:
    // True if the boat has this part or a better one.
    virtual bool IsFitted(const Boat&) const { return false; }
    std::optional<int> ListPrice() const override { return _customCost; }
    std::string GoodsName() const override { return _nameLocalized.Text(); }

    int _customCost = 0;

private:
    LocalizedString _nameLocalized;
};
