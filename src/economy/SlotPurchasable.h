#pragma once
#include "economy/Purchasable.h"

// Sells more slots for the inventory, one at a time.
class SlotPurchasable : public Purchasable {
    COMPONENT(SlotPurchasable, Purchasable)
public:
    Offer GetOffer(const Player& player) const override;

protected:
    std::string GoodsName() const override;
    void Order(Player& player) const override;

private:
    uint8_t _maxSlot = 1; // highest number of extra slots that this stand sells
};
