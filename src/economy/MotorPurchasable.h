#pragma once
#include "economy/Purchasable.h"
#include "frontend/LocalizationManager.h"

// Sells a better motor for the boat.
class MotorPurchasable : public Purchasable {
    COMPONENT(MotorPurchasable, Purchasable)
public:
    uint8_t MotorIndex() const { return _motorIndex; }
    Offer GetOffer(const Player&) const override;

protected:
    std::optional<int> ListPrice() const override { return _customCost; }
    std::string GoodsName() const override { return _motorNameLocalized.Text(); }
    void Order(Player& player) const override;

private:
    LocalizedString _motorNameLocalized;
    uint8_t _motorIndex = 1; // among those of the boat
    int _customCost = 0;
};
