#include "creatures/bosses/Spidercrab.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "boat/BoatManager.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "creatures/bosses/BossManager.h"
#include "effects/VFXManager.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "world/Island.h"
#include "world/WaterManager.h"

FIELDS(Spidercrab, _targetHeight, _stunnedHeight, _towardsHeightForce, _heightDamping, _favouriteDistance,
       _leastDistance, _timeSpentWalkingMinMax, _attackChance, _aimTime, _attackTime, _attackMoveSpeed,
       _stunTime, _stunTime2, _horizontalJumpForce, _leapDistance, _stunnedParticles)

static constexpr float StandingShare = 0.25f; // of its up axis that points up
static constexpr double JumpInterval = 0.5;
static constexpr float Detour = 60;        // degrees
static constexpr float ClawReach = 1.6f;   // upwards
static constexpr float LeapMargin = 1;     // metres, or it would sit on his head
static constexpr float LeapSeconds = 1.3f; // until it comes down on a jetty
static constexpr float DeckHeight = 5;     // above the water, at most

// ---- On every peer

void Spidercrab::OnStep() {
    Crab::OnStep();
    if (IsAlive()) Splash();
}

void Spidercrab::Splash() {
    Vec3 place = object.Position();
    if (!WaterManager::IsUnderWater(place)) {
        _isInWater = false;
    } else if (!std::exchange(_isInWater, true)) {
        WaterManager::PlaySplash(place, -RigidbodySync()->FakeVelocity().y);
    }
}

void Spidercrab::OnStateChange(const CrabState& previous, const CrabState& next, bool asServer) {
    if (asServer) return;
    if (next == CrabState::Stunned) _stunnedParticles->Play();
    if (previous == CrabState::Stunned) {
        _stunnedParticles->Stop();
        _timeOfLastStun = Time::Now();
    }
    if (next != CrabState::Attacking || IsInitialReport()) return;
    Vec3 head = object.ToWorld({0, 0.5f, 0.4f});
    VFXManager::Play("Angry", head);
    AudioManager::PlayRandomClipAt("SpiderCrabSnip_V", 1, 2, head, true, AudioDistance::Medium, 1, 0.1f);
}

void Spidercrab::OnDeath(bool isNews) {
    Crab::OnDeath(isNews);
    _stunnedParticles->Stop();
}

std::string_view Spidercrab::CurClip() const {
    if (!_isGrounded) return "Kick";
    if (_curState == CrabState::Attacking) return "Charge";
    return _curState == CrabState::Stunned ? "Stunned" : "Walk";
}

// ---- Movement

void Spidercrab::UpdateMovement() {
    if (!_target || !_target->Transform()->IsActive()) FindTarget();
    if (MustJump()) {
        if (IsStuck()) BreakOut();
        Jump();
    } else if (_isGrounded && Time::Now() > _jumpTime + JumpInterval &&
               Rig()->Rotation().Up().y > StandingShare) {
        UpdateState();
        Walk();
    }
    Vec3 way = _attackWay;
    if (_target && _curState == CrabState::Walking) way = _target->Position() - object.Position();
    TurnTo(Quat::Look(ProjectOnPlane(way, _groundNormal), _groundNormal));
}

void Spidercrab::FindTarget() { _target = PlayerManager::GetNearestAlivePlayer(object.Position()); }

bool Spidercrab::IsTargetInLeap() const {
    if (!_target || RigidbodySync()->OnBoat()) return false;
    Vec3 goal = _target->Position();
    return Flat(goal - object.Position()).Length() < _leapDistance && !WaterManager::IsUnderWater(goal) &&
           !BoatManager::IsAboard(goal);
}

bool Spidercrab::MustJump() const {
    Vec3 place = object.Position();
    if (WaterManager::IsUnderWater(place)) return true;
    if (!_isGrounded) return IsColliding(); // it hangs in something
    return RigidbodySync()->OnBoat() || (IsTargetInLeap() && _target->Position().y - place.y > ClawReach);
}

void Spidercrab::Jump() {
    if (Time::Now() < _jumpTime + JumpInterval) return;
    _jumpTime = Time::Now();
    Rig()->SetVelocity(JumpVelocity());
    ChangeState(CrabState::Walking, _timeSpentWalkingMinMax.x);
}

Vec3 Spidercrab::JumpVelocity() const {
    float speed = _horizontalJumpForce * _jumpVel;
    Vec3 up = Vec3::Up * _jumpVel;
    if (IsTargetInLeap()) {
        Vec3 way = Flat(_target->Position() - object.Position());
        return up + way.Normalized() * std::clamp((way.Length() - LeapMargin) / LeapSeconds, 0.0f, speed);
    }
    Quat detour = Quat::AngleAxis(Chance->Float(-Detour, Detour), Vec3::Up); // around a jetty
    return up + detour * Flat(*Island::IslandPos - object.Position()).Normalized() * speed;
}

// No jetty holds it below for long.
void Spidercrab::BreakOut() {
    ResetStuck();
    Vec3 place = object.Position();
    Hit deck = Physics::Raycast(place + Vec3::Up * DeckHeight, -Vec3::Up, DeckHeight,
                                GameInfo::Instance->LevelLayer, Triggers::Ignore);
    if (deck) RigidbodySync()->StartSimulateLocal(deck.point + Vec3::Up * _targetHeight, Rig()->Rotation());
}

void Spidercrab::UpdateState() {
    _curTimeInState += Time::StepLength();
    if (_curTimeInState < _targetTimeInState) {
        bool isAiming = _curState == CrabState::Attacking && _curTimeInState < _aimTime;
        if (isAiming && _target) _attackWay = _target->Position() - object.Position();
        return;
    }
    Random& random = *Chance;
    if (_curState == CrabState::Attacking)
        return ChangeState(CrabState::Stunned, BossManager::IsInSecondPhase() ? _stunTime2 : _stunTime);
    FindTarget();
    if (_curState == CrabState::Walking && _target && random.Chance(_attackChance))
        return ChangeState(CrabState::Attacking, _aimTime + _attackTime);
    _walkingSide = -_walkingSide;
    ChangeState(CrabState::Walking, random.Float(_timeSpentWalkingMinMax));
}

void Spidercrab::ChangeState(CrabState to, float seconds) {
    _curState = to;
    _curTimeInState = 0;
    _targetTimeInState = seconds;
}

Vec3 Spidercrab::WantedVelocity() const {
    Quat rotation = Rig()->Rotation();
    float distance = _target ? Distance(_target->Position(), object.Position()) : 0;
    bool isCharging = _curState == CrabState::Attacking && _curTimeInState >= _aimTime;
    if (isCharging && distance > _leastDistance) return rotation.Forward() * _attackMoveSpeed;
    if (_curState != CrabState::Walking) return {};
    bool isFar = distance > _favouriteDistance;
    return (rotation.Right() * _walkingSide + rotation.Forward() * (isFar ? 1.0f : 0.0f)).Normalized() *
           _moveSpeed;
}

// Its height hangs on a spring, so that it rides smoothly over uneven ground.
void Spidercrab::Walk() {
    float seconds = Time::StepLength();
    float height = _curState == CrabState::Stunned ? _stunnedHeight : _targetHeight;
    Vec3 velocity = Rig()->Velocity(), wanted = WantedVelocity();
    float lift = (height - _groundDistance) * _towardsHeightForce - velocity.y * _heightDamping;
    Vec3 level = MoveTowards(Flat(velocity), Flat(wanted), _moveAcceleration * seconds);
    Rig()->SetVelocity({level.x, velocity.y + lift * seconds, level.z});
}
