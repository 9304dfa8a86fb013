#pragma once
#include "creatures/Creature.h"
#include "creatures/StayWatch.h"

class AudioSource;
class ClipPlayer;

// Walks on, mostly sideways. Jumps when it is stuck or lies on its back.
class Crab : public Creature {
    COMPONENT(Crab, Creature)
protected:
    void OnCreate() override;
    void OnStep() override;
    void OnDeath(bool isNews) override;

    virtual std::string_view CurClip() const; // that is seen, on every peer

    // On the peer that simulates the crab.
    virtual void UpdateMovement();
    // ---- Template
    float _moveSpeed = 1, _moveAcceleration = 15;
    float _jumpVel = 5; // off its back

private:
    void Walk();
    void Animate();
    void TurnUpright();
    bool IsStuck(); // asked once a step
    void Jump(bool isStuck);
    Vec3 WalkingAxis() const;

    // ---- Template
    bool _walkSideways = true;
    float _stuckJumpVel = 5, _stuckJumpForwardVel = 5; // upwards, and in the direction of the walk
    float _stuckJumpRadius = 0.5f, _stuckJumpTime = 1; // a crab that stays in such a circle so long is stuck
    float _antiUpsideDownForce = 0.5f;
    Ref<AudioSource> _walkSource;
    float _maxSoundVol = 0.5f, _soundLerpSpeed = 3;

    // ---- State
    Ref<ClipPlayer> _anim;
    StayWatch _stay;
};
