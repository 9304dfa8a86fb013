#include "creatures/bosses/BowheadWhale.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "combat/ExplosionManager.h"
#include "combat/ProjectileManager.h"
#include "core/GameInfo.h"
#include "creatures/bosses/BossManager.h"
#include "effects/VFXManager.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"
#include "world/WaterManager.h"

FIELDS(BowheadWhale, _flyChance, _flyChance2, _flyAboveHeight, _riseTime, _aimTime, _hangTime, _riseSpeed,
       _chaseSpeed, _diveSpeed, _secondPhaseJumps, _info, _shootLavaChance, _lavaCount,
       _lavaBallsCountInAnimation, _lavaDelay, _lavaPoint, _lavaInfo, _lavaForce, _lavaSpread, _lavaTime,
       _lavaRadius)

static constexpr float LongestFlight = 6; // seconds; what is stuck lands
static constexpr float GroundReach = 60;

void BowheadWhale::OnServerStart() {
    BossFish::OnServerStart();
    ProjectileManager::OnLanded->Add(this, &BowheadWhale::AddLavaPool);
    if (BossType() == BossType::Boss) Fly(); // out of the crater
}

void BowheadWhale::OnStep() {
    FindGround();
    BossFish::OnStep();
    if (IsServer()) _lavaPools.Harm(_lavaRadius, &PlayerVitals::ApplyNewFire);
}

// ---- Flights, on the host

void BowheadWhale::Move() {
    if (_flightTime < 0) return BossFish::Move();
    UpdateTarget(true);
    UpdateFlight();
}

void BowheadWhale::Leap() {
    if (IsHooked()) return BossFish::Leap(); // perhaps on a guest's peer
    Random& random = *Chance;
    bool isBelow = Target() && Target()->Position().y > object.Position().y + _flyAboveHeight;
    bool mayFly = !std::exchange(_justUsedFlyAttack, false) && Target();
    if (mayFly && (isBelow || random.Chance(HasRaged() ? _flyChance2 : _flyChance))) {
        _jumpsLeft = HasRaged() ? _secondPhaseJumps : 1;
        return Fly();
    }
    BossFish::Leap();
    ObserverMakeNoiseSound();
    if (BossType() == BossType::Boss && random.Chance(_shootLavaChance)) ShootLava(_lavaCount);
}

void BowheadWhale::Fly() {
    _flightTime = 0;
    _jumpsLeft--;
    _justUsedFlyAttack = _isAiming = true;
    ObserverMakeNoiseSound();
}

void BowheadWhale::UpdateFlight() {
    _flightTime += Time::StepLength();
    bool isDiving = _flightTime > _riseTime + _aimTime + _hangTime;
    if (_isAiming && _flightTime > _riseTime + _aimTime) {
        _isAiming = false;
        ObserverMarkLanding(PlaceBelow());
    }
    bool hasLanded = _isGrounded || IsColliding() || _flightTime > LongestFlight ||
                     WaterManager::IsUnderWater(object.Position());
    if (isDiving && hasLanded) return OnLanded();
    Vec3 velocity = FlightVelocity();
    Rig()->SetVelocity(velocity);
    Vec3 ahead = object.Forward();
    TurnTo(Quat::Look(Flat(ahead).Normalized() + Vec3::Up * (velocity.y / _diveSpeed)));
}

// Where it will land: the sea is as hard as the ground, and who swims sees nothing below it.
Vec3 BowheadWhale::PlaceBelow() const {
    Vec3 place = object.Position();
    Hit ground = Physics::Raycast(place, -Vec3::Up, GroundReach, GameInfo::Instance->LevelLayer);
    float sea = WaterManager::GetWaterHeight(place);
    return {place.x, ground ? std::max(ground.point.y, sea) : sea, place.z};
}

Vec3 BowheadWhale::FlightVelocity() const {
    if (_flightTime < _riseTime) return Vec3::Up * _riseSpeed;
    if (_flightTime > _riseTime + _aimTime + _hangTime) return -Vec3::Up * _diveSpeed;
    if (!_isAiming || !Target()) return {};
    Vec3 way = Flat(Target()->Position() - object.Position());
    return way.Normalized() * std::min(_chaseSpeed, way.Length() / Time::StepLength());
}

void BowheadWhale::OnLanded() {
    _flightTime = -1;
    Rig()->SetVelocity({});
    ExplosionManager::ServerExplode(*this, _info, nullptr);
    if (_jumpsLeft > 0) Fly();
}

// Out of the air the landing itself hurts.
void BowheadWhale::DamageOnCollision(Player& player, Vec3 point) {
    if (_flightTime < 0) BossFish::DamageOnCollision(player, point);
}

// ---- Lava

Routine BowheadWhale::ShootLava(int count) {
    for (int i = 0; i < count && IsAlive() && Player::LocalPlayer; i++) {
        Vec3 aside = Chance->InUnitSphere() * _lavaSpread;
        Vec3 velocity = (Vec3::Up + Flat(aside)) * _lavaForce;
        ProjectileManager::Instance->AddProjectile(*Player::LocalPlayer, _lavaInfo,
                                                   object.ToWorld(_lavaPoint), velocity, true);
        ObserverBurpEffects();
        co_await Seconds{_lavaDelay};
    }
}

void BowheadWhale::AddLavaPool(uint8_t projectileType, Vec3 place) {
    if (projectileType == _lavaInfo.ProjectileType) _lavaPools.Add(place, _lavaTime);
}

// ---- On every peer

void BowheadWhale::MakeNoiseSound() {
    AudioManager::PlayRandomClipAt("WhaleSong_V", 1, 3, object.Position(), false, AudioDistance::Long, 1, 3);
}

void BowheadWhale::MarkLanding(Vec3 place) { VFXManager::Play("LandingMark", place); }

void BowheadWhale::Burp() {
    AudioManager::PlayRandomClipAt("WhaleBurp_0", 1, 3, object.Position(), true, AudioDistance::Long, 1,
                                   0.1f);
}

void BowheadWhale::OnDeath(bool isNews) {
    BossFish::OnDeath(isNews);
    if (isNews && BossType() == BossType::Boss)
        AudioManager::PlayRandomClipAt("LavaWhaleDeathCry_0", 1, 3, object.Position(), false,
                                       AudioDistance::Long, 1, 0.1f);
}
