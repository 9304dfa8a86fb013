#pragma once
#include "economy/BoatPartPurchasable.h"

// Sells a better motor for the boat.
class MotorPurchasable : public BoatPartPurchasable {
    COMPONENT(MotorPurchasable, BoatPartPurchasable)
public:
    uint8_t MotorIndex() const { return _motorIndex; }

protected:
    bool IsFitted(const Boat& boat) const override;
    void Order(Player& player) const override;

private:
    uint8_t _motorIndex = 1; // place in the boat's list of motors
};
