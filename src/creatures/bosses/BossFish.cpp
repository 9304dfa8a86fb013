#include "creatures/bosses/BossFish.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "core/GameInfo.h"
#include "creatures/bosses/BossManager.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "player/Player.h"

FIELDS(BossFish, _crouchTime, _crouchSound, _onHitBackForce, _rage)

static constexpr float GroundGrip = 8;     // of its speed, a second
static constexpr float RisingSpeed = 1;    // in the sea, while nobody stands
static constexpr float LeapOver = 1.5f;    // metres above whom it leaps at, out of the sea
static constexpr float DiveSpeed = 3;      // at most, at who is below it there
static constexpr float LeastFlight = 0.3f; // seconds
static constexpr float RoofHeight = 1, RoofReach = 8, JettyReach = 2;
static constexpr float LeapOffSpeed = 8;
static constexpr float BounceRise = 4;        // metres a second, off whom it hits
static constexpr double RestAfterHit = 1;     // seconds
static constexpr float PitchPerSpeed = 0.12f; // in the air it looks where it flies

void BossFish::UpdateMovement() {
    if (IsHooked()) return AttackingFish::UpdateMovement();
    if (!_hasRaged && BossType() == BossType::Boss && BossManager::IsInSecondPhase()) Rage();
    if (_isRaging) return _rage.Whirl(*Rig());
    Move();
}

void BossFish::Move() {
    AttackingFish::UpdateMovement();
    if (!Target() && IsInSea()) return Rig()->SetVelocity(Vec3::Up * RisingSpeed); // it would sink for ever
    if (!Target()) return;
    Vec3 way = Target()->Position() - object.Position(), velocity = Rig()->Velocity();
    way = Flat(way).Normalized();
    if (!IsColliding()) return TurnTo(Quat::Look(way + Vec3::Up * (velocity.y * PitchPerSpeed)));
    TurnTo(Quat::Look(way));
    float grip = Clamp01(1 - GroundGrip * Time::StepLength()); // turning on the spot would make it crawl
    if (velocity.y <= 0) Rig()->SetVelocity({velocity.x * grip, velocity.y, velocity.z * grip});
}

Routine BossFish::Rage() {
    _hasRaged = _isRaging = true;
    BossManager::ToggleImmortal(true);
    OnRage();
    co_await Seconds{_rage.Seconds};
    BossManager::ToggleImmortal(false);
    _isRaging = false;
}

// Called again and again until it leaps. While nobody stands it waits where it is: he may get up again.
void BossFish::InitializeMovement() {
    if (IsHooked()) return Leap();
    if (!Target() || Time::Now() < _restUntil) return;
    if (_leapTime < 0) {
        _leapTime = Time::Now() + _crouchTime;
        ObserverCrouch();
    }
    if (Time::Now() < _leapTime) return;
    _leapTime = -1;
    Leap();
}

void BossFish::Leap() {
    bool wasInSea = IsInSea();
    AttackingFish::InitializeMovement();
    if (IsHooked() || !Target()) return;
    if (IsCutOff())
        LeapOff();
    else if (wasInSea)
        LeapAshore();
}

// With all its strength it would fly far past him, up into the sky, or press him to the bottom of the sea.
void BossFish::LeapAshore() {
    Vec3 velocity = Rig()->Velocity(), way = Target()->Position() - object.Position();
    float height = std::max(way.y, 0.0f) + LeapOver;
    float up = std::clamp(velocity.y, -DiveSpeed, std::sqrt(2 * Physics::Gravity * height));
    float flight = std::max(2 * up / Physics::Gravity, LeastFlight);
    float speed = std::min(Flat(velocity).Length(), Flat(way).Length() / flight);
    Rig()->SetVelocity(Flat(velocity).Normalized() * speed + Vec3::Up * up);
}

// On the roof that he shelters under, or below the jetty that he stands on.
bool BossFish::IsCutOff() const {
    Vec3 place = object.Position(), target = Target()->Position(), way = target - place;
    return std::abs(way.y) > RoofHeight && Flat(way).Length() < (way.y < 0 ? RoofReach : JettyReach) &&
           Physics::Linecast(place, target, GameInfo::Instance->LevelLayer, Triggers::Ignore);
}

// Straight at him it would stay there for ever.
void BossFish::LeapOff() {
    Vec3 away = object.Position() - Target()->Position();
    float turn = away.y < 0 ? Chance->Float(-90, 90) : 0; // jetties are long
    away = Quat::AngleAxis(turn, Vec3::Up) * Flat(away).Normalized();
    Rig()->SetVelocity(away * LeapOffSpeed + Vec3::Up * JumpForce());
}

// It doesn't stay on whom it has hit: he can get up and away.
void BossFish::DamageOnCollision(Player& player, Vec3 point) {
    AttackingFish::DamageOnCollision(player, point);
    if (IsHooked()) return;
    _restUntil = Time::Now() + RestAfterHit;
    Vec3 back = Flat(object.Position() - player.Position());
    Rig()->SetVelocity(back.Normalized() * _onHitBackForce + Vec3::Up * BounceRise);
}

void BossFish::Crouch() {
    _crouchUntil = Time::Now() + _crouchTime;
    AudioManager::PlayRandomClipAt(_crouchSound, 1, 2, object.Position(), true, AudioDistance::Medium, 0.5f,
                                   0.1f);
}

std::string_view BossFish::CurClip() const {
    return Time::Now() < _crouchUntil ? "Crouch" : AttackingFish::CurClip();
}
