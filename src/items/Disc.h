#pragma once
#include "items/Item.h"

// Glides when it is thrown flat, and hurts the animals that it hits.
class Disc : public Item {
    COMPONENT(Disc, Item)
public:
    float AimReach() const override { return ThrowReach; }
    void OnCollision(const Contact& contact) override;

protected:
    void OnStep() override;

private:
    void HoldLevel();

    float _aimUpForce = 8;   // with which it stays level in the hand, a second
    float _minMagnitude = 1; // m/s over ground, below which it drops
    float _upForce = 0.012f; // m/s up in a step, for each m/s over ground
    int _damage = 10;
    float _minDamageMagnitude = 3; // m/s
    bool _hitThisUpdate = false;
};
