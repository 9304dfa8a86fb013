#pragma once
#include "economy/Purchasable.h"

// Sharpens the blade in the buyer's hand by one step.
class SharpnessPurchasable : public Purchasable {
    COMPONENT(SharpnessPurchasable, Purchasable)
public:
    Offer GetOffer(const Player& player) const override;

protected:
    std::string GoodsName() const override;
    std::string Description(const Player& player) const override;
    void Order(Player& player) const override;

private:
    uint8_t _maxSharpnessUpgrade = 1; // highest upgrade that this stand sells
};
