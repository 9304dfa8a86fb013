#pragma once
#include "creatures/Crab.h"

class ParticleSystem;

ENUM(CrabState, Walking, Attacking, Stunned)

// The boss of the first island. Walks sideways before the nearest player, charges now and then, and is stunned after each
// charge: that is the time to hit it. From the sea and the boat it jumps back to the island. CrabLegs walk it, CrabArms
// pinch.
class Spidercrab : public Crab {
    COMPONENT(Spidercrab, Crab)
public:
    // ---- On every peer
    CrabState CurState() const { return _curState; }
    bool IsGrounded() const { return _isGrounded; }
    double TimeOfLastStun() const { return _timeOfLastStun; } // when it ended; game time

protected:
    void OnStep() override;
    void OnDeath(bool isNews) override;

    void UpdateMovement() override;
    std::string_view CurClip() const override;

private:
    void OnStateChange(const CrabState& previous, const CrabState& next, bool asServer);
    void Splash();

    // ---- On the peer that simulates the crab
    void FindTarget();
    void UpdatePos();
    void Jump();
    void UpdateState();
    void ChangeState();
    void EnterState(CrabState to, float seconds);
    Vec3 Push() const;
    void Rotate();

    // ---- Template; metres and seconds
    float _targetHeight = 0.75f; // of the crab's middle over the ground
    float _towardsHeightForce = 300, _heightDamping = 8;
    float _groundedDamping = 1, _stunnedDamping = 1; // of the speed over ground, a second
    Vec2 _timeSpentWalkingMinMax{1.5f, 3};
    int _attackChance = 65; // percent, that a charge follows when a walk is over
    float _attackTime = 0.75f;
    float _attackMoveSpeed = 0.2f;       // that a charge adds in each step; _moveSpeed is that of a walk
    float _stunTime = 4, _stunTime2 = 3; // the second one when half of the health is gone
    float _horizontalJumpForce = 0.5f;   // share of the speed upwards
    float _updateTargetDelay = 1;
    Ref<ParticleSystem> _stunnedParticles;

    // ---- State
    Sync<CrabState> _curState{this, 11, CrabState::Walking, &Spidercrab::OnStateChange};
    double _timeOfLastStun = -1;
    bool _isInWater = false;

    Ref<Player> _target;
    double _swappedTargetTime = 0;
    Vec3 _attackWay; // in which the charge began
    float _curTimeInState = 0, _targetTimeInState = 2;
    bool _isWalkingRight = true;
    double _jumpTime = -1;
};
