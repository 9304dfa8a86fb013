#pragma once
#include "engine/physics/Collider.h"

// Someone who walks through the world by code alone, without a body: slides along walls, climbs slopes, and steps that
// are lower than its radius.
class CapsuleMover : public CapsuleCollider {
    COMPONENT(CapsuleMover, CapsuleCollider)
public:
    void Move(Vec3 by);
    // Whether the last move ended on something to stand on.
    bool IsGrounded() const { return _grounded; }

private:
    void Go(Vec3 way);
    void GetOut();
    bool CanStandAt(Vec3 point, Vec3 normal) const;

    float _stepHeight = 0.3f;
    float _maxSlope = 45; // degrees
    bool _grounded = false;
};
