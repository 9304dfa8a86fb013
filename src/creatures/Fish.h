#pragma once
#include "creatures/Creature.h"

class ClipPlayer;
class HingeJoint;

// Lies on land or hangs on a line. Every now and then it flops, a bit closer to the sea each time.
class Fish : public Creature {
    COMPONENT(Fish, Creature)
protected:
    void OnCreate() override;
    void OnStep() override;
    void OnDeath(bool isNews) override;

    // On the peer that simulates it, as long as it lives.
    virtual void UpdateMovement();
    virtual void InitializeMovement(); // a flop begins
    virtual void CancelMovement();     // and is over

    virtual std::string_view CurClip() const; // what it is seen to do, on every peer

    bool IsInSea() const { return _isUnderwater; }
    bool JumpsOutOfWater() const { return _jumpOnWater && _isUnderwater; }
    float JumpForce() const { return _jumpForce; }

private:
    void Hop();
    void Animate();

    // ---- Template
    float _minTime = 0.6f, _maxTime = 2; // seconds between two flops
    float _motorTime = 0.25f;            // that a flop takes
    // With which it turns then, radians a second each second. With joints it bends them instead, degrees a second.
    float _rotForce = 60;
    std::vector<Ref<HingeJoint>> _joints;
    float _jumpForce = 2.5f; // metres a second
    float _towardsWaterForce = 4;
    bool _jumpOnWater = false;       // goes on in the sea without a rest
    bool _jumpToLandOnWater = false; // and comes back from there

    // ---- State
    Ref<ClipPlayer> _anim;
    float _timer = 0; // until the flop or the rest is over
    float _turn = 1;  // the other way round each time
    bool _isFlopping = false;
    bool _wasColliding = false;
    bool _isUnderwater = false;
};
