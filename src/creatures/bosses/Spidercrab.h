#pragma once
#include "creatures/Crab.h"

class ParticleSystem;

ENUM(CrabState, Walking, Attacking, Stunned)

// The boss of the first island. Walks around the nearest player, rears up, charges at where he stood, and needs a while to
// get its breath back: that is the time to hit it. Nobody is safe from it on a jetty or a rock: it leaps up there. From the
// sea and the boat it jumps back to the island. CrabLegs walk it, CrabArms pinch.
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

    // ---- On the peer that simulates it
    void FindTarget();
    bool IsTargetInLeap() const; // near enough, and neither in the sea nor aboard
    bool MustJump() const;
    void Jump();
    Vec3 JumpVelocity() const;
    void BreakOut();
    void UpdateState();
    void ChangeState(CrabState to, float seconds);
    void Walk();
    Vec3 WantedVelocity() const;

    // ---- Template; metres and seconds
    float _targetHeight = 1.15f, _stunnedHeight = 0.6f; // of its middle over the ground
    float _towardsHeightForce = 300, _heightDamping = 8;
    float _favouriteDistance = 4; // comes nearer until then
    float _leastDistance = 2;     // and charges no nearer
    Vec2 _timeSpentWalkingMinMax{1.5f, 3};
    float _attackChance = 0.65f; // that it charges next, and doesn't just walk back
    float _aimTime = 0.7f, _attackTime = 0.75f;
    float _attackMoveSpeed = 9;
    float _stunTime = 4, _stunTime2 = 3; // the second one when it has lost half of its health
    float _horizontalJumpForce = 0.7f;   // share of the jump
    float _leapDistance = 12;
    Ref<ParticleSystem> _stunnedParticles;

    // ---- State
    Sync<CrabState> _curState{this, 11, CrabState::Walking, &Spidercrab::OnStateChange};
    double _timeOfLastStun = -1;
    bool _isInWater = false;

    Ref<Player> _target;
    Vec3 _attackWay;
    float _curTimeInState = 0, _targetTimeInState = 2;
    float _walkingSide = 1; // right, or left
    double _jumpTime = -1;
};
