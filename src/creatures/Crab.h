#pragma once
#include "creatures/Creature.h"
#include "creatures/StayWatch.h"

class AudioSource;
class ClipPlayer;
class Player;

// Walks about, mostly sideways, and turns back at the sea. Whoever comes too near is shown its claws. Jumps when it is
// stuck or lies on its back.
class Crab : public Creature {
    COMPONENT(Crab, Creature)
protected:
    void OnCreate() override;
    void OnStep() override;
    void OnDeath(bool isNews) override;

    virtual std::string_view CurClip() const; // what it is seen to do, on every peer

    // On the peer that simulates it.
    virtual void UpdateMovement();
    bool IsStuck(); // asked once a step
    void ResetStuck();

    // ---- Template
    float _moveSpeed = 1, _moveAcceleration = 15;
    float _jumpVel = 5; // off its back

private:
    void Walk();
    void Threaten();
    void LookOut();
    void Animate();
    void TurnUpright();
    void Jump(bool isStuck);
    Vec3 WalkingAxis() const;
    bool LeavesItsBeach() const;

    // ---- Template
    bool _walkSideways = true;
    float _stuckJumpVel = 5, _stuckJumpForwardVel = 5; // upwards, and where it was going
    float _stuckJumpRadius = 0.5f, _stuckJumpTime = 1; // so long within such a circle is stuck
    float _antiUpsideDownForce = 0.5f;
    float _threatenDistance = 0; // of players, in metres; 0: it minds nobody
    Ref<AudioSource> _walkSource;
    float _maxSoundVol = 0.5f, _soundLerpSpeed = 3;

    // ---- State
    Ref<ClipPlayer> _anim;
    Vec3 _home;          // where it began
    float _way = 1;      // or back
    Ref<Player> _annoys; // is too near
    StayWatch _stay;
};
