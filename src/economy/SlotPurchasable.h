#pragma once
#include "economy/Purchasable.h"

// Sells one more slot of the inventory after the other.
class SlotPurchasable : public Purchasable {
    COMPONENT(SlotPurchasable, Purchasable)
public:
    Offer GetOffer(const Player& player) const override;

protected:
    std::string GoodsName() const override;
    void Order(Player& player) const override;

private:
    uint8_t _maxSlot = 1; // that it has
};
