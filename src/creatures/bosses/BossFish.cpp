#include "creatures/bosses/BossFish.h"
#include "audio/AudioManager.h"
#include "creatures/bosses/BossManager.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "player/Player.h"

FIELDS(BossFish, _crouchTime, _crouchSound, _rage)

static constexpr float GroundGrip = 8;        // of its speed, a second
static constexpr float RisingSpeed = 1;       // in the sea, while nobody stands
static constexpr float LeastFlight = 0.3f;    // seconds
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
    if (!Target()) return;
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
    if (wasInSea && Target()) AimLeap();
}

// Out of the sea it would fly far past him.
void BossFish::AimLeap() {
    Vec3 velocity = Rig()->Velocity(), level = Flat(velocity);
    float distance = Flat(Target()->Position() - object.Position()).Length();
    float flight = std::max(2 * velocity.y / Physics::Gravity, LeastFlight);
    float speed = std::min(level.Length(), distance / flight);
    Rig()->SetVelocity(level.Normalized() * speed + Vec3::Up * velocity.y);
}

void BossFish::Crouch() {
    _crouchUntil = Time::Now() + _crouchTime;
    AudioManager::PlayRandomClipAt(_crouchSound, 1, 2, object.Position(), true, AudioDistance::Medium, 0.5f,
                                   0.1f);
}

std::string_view BossFish::CurClip() const {
    return Time::Now() < _crouchUntil ? "Crouch" : AttackingFish::CurClip();
}
