#include "creatures/Crab.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "core/VantelUtils.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"
#include "player/Player.h"
#include "world/Island.h"
#include "world/WaterManager.h"

FIELDS(Crab, _walkSideways, _moveSpeed, _moveAcceleration, _jumpVel, _stuckJumpVel, _stuckJumpForwardVel,
       _stuckJumpRadius, _stuckJumpTime, _antiUpsideDownForce, _threatenDistance, _walkSource, _maxSoundVol,
       _soundLerpSpeed)

static constexpr float UprightShare = 0.9f, OnBackShare = 0.25f; // of its up axis that points up
static constexpr float LookAhead = 0.6f;                         // for the sea, in metres
static constexpr float HomeRadius = 9;
static constexpr float BoatJump = 2; // higher there

void Crab::OnCreate() {
    Creature::OnCreate();
    _anim = object.GetInChildren<ClipPlayer>();
    _home = object.Position();
    _way = Chance->Chance(0.5f) ? 1.0f : -1.0f;
}

void Crab::OnStep() {
    Creature::OnStep();
    if (IsAlive() && IsWatched()) {
        FindGround();
        _isGrounded &= !IsHooked();
        LookOut();
        Animate();
    }
    if (MovesHere() && !IsHooked()) UpdateMovement();
}

// ---- The same on every peer

void Crab::LookOut() {
    Player* nearest = PlayerManager::GetNearestAlivePlayer(object.Position());
    bool isNear = nearest && Distance(nearest->Position(), object.Position()) < _threatenDistance;
    if (isNear && !_annoys)
        AudioManager::PlayRandomClipAt("CrabSnip_V", 1, 2, object.Position(), true, AudioDistance::Short,
                                       0.7f, 0.3f);
    _annoys = isNear ? nearest : nullptr;
}

std::string_view Crab::CurClip() const {
    return !_isGrounded || IsTired() ? "Kick" : _annoys ? "Threaten" : "Walk";
}

void Crab::Animate() {
    std::string_view clip = CurClip();
    if (_anim && !_anim->IsPlaying(clip)) _anim->Play(clip);
    if (!_walkSource) return;
    float volume = _isGrounded ? _maxSoundVol * Clamp01(RigidbodySync()->FakeVelocity().SqrLength()) : 0;
    _walkSource->SetVolume(Lerp(_walkSource->Volume(), volume, _soundLerpSpeed * Time::StepLength()));
}

void Crab::OnDeath(bool isNews) {
    Creature::OnDeath(isNews);
    if (_anim) _anim->Play("Dead");
    if (_walkSource) _walkSource->Stop();
}

// ---- Movement

void Crab::UpdateMovement() {
    if (!_isGrounded) {
        TurnUpright();
        if (IsColliding() && IsStuck()) Jump(true); // it hangs in something
        return;
    }
    if (Rig()->Rotation().Up().y <= OnBackShare) return Jump(false);
    if (_annoys) return Threaten();
    Walk();
    if (IsStuck()) Jump(true);
}

void Crab::Threaten() {
    Vec3 way = _annoys->Position() - object.Position();
    TurnTo(Quat::Look(Flat(way), _groundNormal));
    Rig()->SetVelocity({0, Rig()->Velocity().y, 0});
    ResetStuck();
}

Vec3 Crab::WalkingAxis() const {
    return (_walkSideways ? Rig()->Rotation().Right() : Rig()->Rotation().Forward()) * _way;
}

bool Crab::LeavesItsBeach() const {
    Vec3 ahead = Rig()->WorldCenterOfMass() + WalkingAxis() * LookAhead;
    if (WaterManager::IsUnderWater(ahead)) return Dot(WalkingAxis(), ahead - *Island::IslandPos) > 0;
    return Distance(ahead, _home) > HomeRadius && Dot(WalkingAxis(), ahead - _home) > 0;
}

void Crab::Walk() {
    Quat rotation = Rig()->Rotation();
    TurnTo(Quat::FromTo(rotation.Up(), _groundNormal) * rotation); // flat on the ground
    if (LeavesItsBeach()) _way = -_way;
    Rig()->SetVelocity(
        MoveTowards(Rig()->Velocity(), WalkingAxis() * _moveSpeed, _moveAcceleration * Time::StepLength()));
}

void Crab::TurnUpright() {
    Quat rotation = Rig()->Rotation();
    if (rotation.Up().y >= UprightShare) return;
    Quat upright = Quat::Euler(0, rotation.ToEuler().y, 0);
    Rig()->AddTorque(VantelUtils::GetAngularVelocityToTarget(rotation, upright) * _antiUpsideDownForce,
                     ForceMode::VelocityChange);
}

bool Crab::IsStuck() { return _stay.Watch(Rig()->WorldCenterOfMass(), _stuckJumpRadius) >= _stuckJumpTime; }

void Crab::ResetStuck() { _stay = {Rig()->WorldCenterOfMass()}; }

void Crab::Jump(bool isStuck) {
    ResetStuck();
    float strength = RigidbodySync()->OnBoat() ? BoatJump : 1;
    Vec3 velocity = Rig()->Velocity();
    velocity.y = strength * (isStuck ? _stuckJumpVel : _jumpVel);
    if (isStuck) {
        velocity += WalkingAxis() * (strength * _stuckJumpForwardVel);
        Rig()->AddTorque(Vec3::Up * velocity.y, ForceMode::VelocityChange);
    }
    Rig()->SetVelocity(velocity);
}
