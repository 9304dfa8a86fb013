#pragma once
#include "engine/physics/Collider.h"

// A walker that code moves, without a Body: it slides along walls, and climbs slopes and steps that are lower than its
// radius.
class CapsuleMover : public CapsuleCollider {
    COMPONENT(CapsuleMover, CapsuleCollider)
public:
    void Move(Vec3 by);
    // Whether the walker stood on something after the last move.
    bool IsGrounded() const { return _grounded; }

private:
    void Go(Vec3 way);
    void GetOut();
    bool CanStandAt(Vec3 point, Vec3 normal) const;

    float _stepHeight = 0.3f;
    float _maxSlope = 45; // degrees
    bool _grounded = false;
};
