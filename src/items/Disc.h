#pragma once
#include "items/Item.h"

// A disc glides when it is thrown flat, and hurts the animals that it hits.
class Disc : public Item {
    COMPONENT(Disc, Item)
public:
    float AimReach() const override { return ThrowReach; }
    void OnCollision(const Contact& contact) override;

protected:
    void OnStep() override;

private:
    void HoldLevel();

    float _aimUpForce = 1;   // how fast the disc turns level, a second
    float _minMagnitude = 1; // m/s over ground; a slower disc drops
    float _upForce = 1;      // m/s upwards in each step, for each m/s over ground
    int _damage = 10;
    float _minDamageMagnitude = 3; // m/s; a slower disc does no harm
    bool _hitThisUpdate = false;
};
