#pragma once
#include "creatures/Creature.h"
#include "creatures/StayWatch.h"

class AudioSource;
class ClipPlayer;

// An animal that walks, mostly sideways, and jumps when it is stuck or lies on its back.
class Crab : public Creature {
    COMPONENT(Crab, Creature)
protected:
    void OnCreate() override;
    void OnStep() override;
    void OnDeath(bool isNews) override;

    virtual std::string_view CurClip() const; // the clip to show, on every peer

    // Called on the peer that simulates the crab.
    virtual void UpdateMovement();
    // ---- Template
    float _moveSpeed = 1, _moveAcceleration = 15;
    float _jumpVel = 5; // speed of the jump that turns the crab from its back onto its feet

private:
    void Walk();
    void Animate();
    void TurnUpright();
    bool IsStuck(); // called once in each step
    void Jump(bool isStuck);
    Vec3 WalkingAxis() const;

    // ---- Template
    bool _walkSideways = true;
    float _stuckJumpVel = 5, _stuckJumpForwardVel = 5; // upwards, and in the direction of the walk
    // A crab that stays in a circle of this radius (m) for this time (s) is stuck.
    float _stuckJumpRadius = 0.5f, _stuckJumpTime = 1;
    float _antiUpsideDownForce = 0.5f;
    Ref<AudioSource> _walkSource;
    float _maxSoundVol = 0.5f, _soundLerpSpeed = 3;

    // ---- State
    Ref<ClipPlayer> _anim;
    StayWatch _stay;
};
