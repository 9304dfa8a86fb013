#pragma once
#include "economy/Purchasable.h"

// Sells better bullets for the gun in the buyer's hand. The gun keeps them for good.
class BulletPurchasable : public Purchasable {
    COMPONENT(BulletPurchasable, Purchasable)
public:
    Offer GetOffer(const Player& player) const override;

protected:
    std::string GoodsName() const override;
    std::string Description(const Player& player) const override;
    void Order(Player& player) const override;

private:
    uint8_t _maxBulletUpgrade = 1; // highest upgrade that this stand sells
};
