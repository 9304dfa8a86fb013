#include "creatures/bosses/Albatross.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "combat/ProjectileManager.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "creatures/bosses/BossManager.h"
#include "effects/ParticleManager.h"
#include "engine/animation/Animator.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"
#include "world/WaterManager.h"

FIELDS(Albatross, _meleeDamage, _damageRange, _attackIntervalMinMax, _flyHeight, _homeRadius,
       _defaultFlySpeed, _attackingTargetSpeed, _acceleration, _horizontalSpeed, _attackingHorizontalSpeed,
       _closeToTargetDist, _hoverTime, _poopTimerMinMax, _poopCount, _poopRate, _poopSpread, _poopSpeed,
       _poopInfo)

static constexpr float LongestDive = 3;                             // seconds
static constexpr float ClimbWeight = 0.2f, TurnBackChance = 0.004f; // for each step
static constexpr float LeanShare = 0.4f;
static constexpr float LureReach = 2.5f, LureHeight = 60;

void Albatross::OnCreate() {
    Creature::OnCreate();
    _anim = object.GetInChildren<Animator>();
    _heading = object.Forward();
    _home = object.Position();
}

void Albatross::OnStep() {
    Creature::OnStep();
    if (!IsServer() || IsDead()) return;
    _timeInState += Time::StepLength();
    if (_startingTargetItem)
        TakeLure();
    else if (_animState == FlightState::Flapping || _animState == FlightState::Diving)
        Dive();
    else
        Cruise();
}

void Albatross::ChangeState(FlightState to) {
    if (_animState == to) return;
    _animState = to;
    _timeInState = 0;
}

// ---- Flight, on the host

void Albatross::SetStartingTargetItem(Item* item) {
    _startingTargetItem = item;
    item->ToggleInteractable(false);
}

// Driven away before it got there, it leaves its food to the next one.
void Albatross::OnServerStop() {
    if (_startingTargetItem && !_startingTargetItem->IsStopping())
        _startingTargetItem->ToggleInteractable(true);
    Creature::OnServerStop();
}

void Albatross::Fly(Vec3 way, float turn, float speed) {
    Vec3 before = _heading;
    _heading = Lerp(_heading, way.Normalized(), turn * Time::StepLength()).Normalized();
    _curSpeed = MoveTowards(_curSpeed, speed, _acceleration * Time::StepLength());
    Rig()->SetVelocity(_heading * _curSpeed);
    Vec3 lean = (_heading - before) / Time::StepLength();
    TurnTo(Quat::Look(_heading, Vec3::Up + Flat(lean) * LeanShare));
}

void Albatross::TakeLure() {
    ChangeState(FlightState::Diving);
    Vec3 way = _startingTargetItem->object.Position() - object.Position();
    Vec3 fromAbove = way + Vec3::Up * std::min(Flat(way).Length(), LureHeight); // over hills and roofs
    if (way.Length() > LureReach) return Fly(fromAbove, _attackingHorizontalSpeed, _attackingTargetSpeed);
    _startingTargetItem->DestroyItem(DestroyReason::KilledByBoss);
    _startingTargetItem = nullptr;
}

// In a circle over the nearest player, or where the last one fell.
void Albatross::Cruise() {
    if (Chance->Chance(TurnBackChance)) _isIdlingRight = !_isIdlingRight;
    if (const Player* nearest = PlayerManager::GetNearestAlivePlayer(object.Position()))
        _home = nearest->Position();
    Vec3 toCenter = _home - object.Position();
    float climb = std::max(toCenter.y, WaterManager::WaterHeight() - object.Position().y) + _flyHeight;
    if (Physics::Raycast(object.Position(), -Vec3::Up, _flyHeight / 2, GameInfo::Instance->LevelLayer))
        climb = _flyHeight; // there is a hill
    toCenter.y = 0;
    float inwards = std::clamp(toCenter.Length() / _homeRadius - 1, -1.0f, 2.0f);
    Vec3 ahead = toCenter.Normalized(), around = Cross(Vec3::Up, ahead) * (_isIdlingRight ? 1.0f : -1.0f);
    Vec3 way = around + ahead * inwards + Vec3::Up * std::clamp(climb * ClimbWeight, -1.0f, 1.0f);
    Fly(way, _horizontalSpeed, _defaultFlySpeed);
    ChangeState(way.y > 0.3f ? FlightState::FlappingUp : FlightState::Searching);
    if (std::abs(climb) < _flyHeight / 3) Search();
}

void Albatross::Search() {
    Random& random = *Chance;
    _untilAttack -= Time::StepLength();
    _untilPoop -= Time::StepLength();
    if (_untilPoop < 0) {
        _untilPoop = random.Float(_poopTimerMinMax);
        Poop();
    }
    if (_untilAttack > 0) return;
    _untilAttack = random.Float(_attackIntervalMinMax);
    _targetPlayer = PlayerManager::GetVisiblePlayer(object.Position());
    if (_targetPlayer) ChangeState(FlightState::Flapping);
}

void Albatross::Dive() {
    if (!_targetPlayer || !_targetPlayer->Vitals()->IsAlive()) return ChangeState(FlightState::FlappingUp);
    Vec3 way = _targetPlayer->Position() - object.Position();
    if (_animState == FlightState::Flapping) {
        Fly(way, _attackingHorizontalSpeed, 1);
        if (_timeInState > _hoverTime) ChangeState(FlightState::Diving);
        return;
    }
    bool isClose = way.Length() < _closeToTargetDist;
    Fly(way, isClose ? 0 : _attackingHorizontalSpeed, _attackingTargetSpeed);
    bool hits = way.Length() < _damageRange;
    if (hits) BossManager::HitPlayer(*_targetPlayer, _meleeDamage, object.Position());
    bool hasPassed = (isClose && Dot(way, _heading) < 0) || WaterManager::IsUnderWater(object.Position());
    if (hits || hasPassed || IsColliding() || _timeInState > LongestDive) {
        _heading = Vec3{_heading.x, 0.6f, _heading.z}.Normalized(); // up again
        ChangeState(FlightState::FlappingUp);
    }
}

Routine Albatross::Poop() {
    for (int i = 0; i < _poopCount && IsAlive() && Player::LocalPlayer; i++) {
        ObserverPoopEffects();
        Vec3 from = object.Position() - object.Up();
        for (const Ref<Player>& player : *PlayerManager::AlivePlayers) {
            Vec3 way = (player->Position() - from).Normalized() + Chance->InUnitSphere() * _poopSpread;
            ProjectileManager::Instance->AddProjectile(*Player::LocalPlayer, _poopInfo, from,
                                                       way * _poopSpeed, true);
        }
        co_await Seconds{_poopRate};
    }
}

// ---- On every peer

void Albatross::PoopEffects() {
    AudioManager::PlayRandomClipAt("PiranhaVomit_V", 1, 2, object.Position(), true, AudioDistance::Long, 0.5f,
                                   0.1f);
}

void Albatross::OnAnimStateChange(const FlightState&, const FlightState& next, bool asServer) {
    if (asServer || IsDead() || !_anim) return;
    _anim->SetTrigger(EnumName(static_cast<int64_t>(next), EnumNames(next)));
    bool attacks = next == FlightState::Flapping;
    AudioManager::PlayRandomClipAt(attacks ? "AlbatrossScreamDive_0" : "AlbatrossScreamIdle_0", 1, 2,
                                   object.Position(), false, AudioDistance::Long, 1, attacks ? 0 : 2.5f);
}

void Albatross::OnDeath(bool isNews) {
    Creature::OnDeath(isNews);
    if (_anim) _anim->SetTrigger("Dead");
    if (isNews)
        AudioManager::PlayClipAt("AlbatrossScreamTakeDamage", object.Position(), false, AudioDistance::Long);
}
