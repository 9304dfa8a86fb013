#include "creatures/bosses/Pufferfish.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "core/RigidbodySync.h"
#include "creatures/bosses/BossManager.h"
#include "effects/VFXManager.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"
#include "world/WaterManager.h"

FIELDS(Pufferfish, _forceTowardsPlayer, _forceTowardsPlayer2, _flyingForceTowardsPlayer, _velDamping,
       _velDamping2, _swapTargetAfterHitChance, _minYDiffForJump, _stuckJumpRadius, _stuckJumpTime,
       _startScale, _finalScale, _poisonSpacing, _poisonDamageRadius, _poisonLingerTime, _rollSource,
       _maxRollVol, _volLerpSpeed)

static constexpr float SwellSpeed = 4; // of the way, a second

// ---- On every peer

void Pufferfish::OnStart() { _face = object.FindBelow("Face"); }

float Pufferfish::WantedScale() const {
    float most = static_cast<float>(std::max(BossManager::BossMaxHp(), 1));
    return IsDead() ? _finalScale : Lerp(_finalScale, _startScale, static_cast<float>(Hp()) / most);
}

void Pufferfish::OnFrame() {
    _scale = Lerp(_scale, WantedScale(), SwellSpeed * Time::Delta());
    object.SetLocalScale(Vec3::One * _scale);
    _face->SetLocalScale(Vec3::One / std::sqrt(_scale));
}

void Pufferfish::OnStep() {
    FindGround();
    BossFish::OnStep();
    if (IsServer() && IsAlive()) {
        if (HasRaged()) LayPoison();
        _poison.Harm(_poisonDamageRadius, &PlayerVitals::ApplyNewPoison);
    }
    float volume =
        _isGrounded && IsAlive() ? _maxRollVol * Clamp01(RigidbodySync()->FakeVelocity().Length() / 5) : 0;
    _rollSource->SetVolume(Lerp(_rollSource->Volume(), volume, _volLerpSpeed * Time::StepLength()));
}

void Pufferfish::PlacePoison(Vec3 pos) {
    VFXManager::Play("PoisonCloud", pos);
    if (IsServer()) _poison.Add(pos, _poisonLingerTime);
}

// ---- Rolling, on the host

void Pufferfish::Move() {
    UpdateTarget(true);
    if (Target()) Roll();
}

void Pufferfish::Roll() {
    Vec3 way = Target()->Position() - Rig()->WorldCenterOfMass(), velocity = Rig()->Velocity();
    Vec3 ahead = Flat(way).Normalized();
    Vec3 sideways = Flat(velocity) - ahead * Dot(velocity, ahead);
    float push = !_isGrounded ? _flyingForceTowardsPlayer
                 : HasRaged() ? _forceTowardsPlayer2
                              : _forceTowardsPlayer;
    Rig()->AddForce(ahead * push - sideways * (HasRaged() ? _velDamping2 : _velDamping),
                    ForceMode::Acceleration);
    if (_isGrounded) { // it doesn't slide
        Vec3 rolling = Cross(Vec3::Up, Flat(velocity)) / _groundDistance;
        Rig()->SetAngularVelocity(rolling);
    }
    JumpIfItMust(way);
}

void Pufferfish::JumpIfItMust(Vec3 way) {
    bool isInSea = WaterManager::IsUnderWater(object.Position());
    bool isStuck = _stay.Watch(Rig()->WorldCenterOfMass(), _stuckJumpRadius) > _stuckJumpTime;
    bool isBelow = way.y > _minYDiffForJump && _isGrounded;
    if (!isStuck && !isBelow) return;
    if (!_isGrounded && !isInSea) return;
    _stay.seconds = 0;
    Vec3 velocity = Rig()->Velocity();
    velocity.y = std::max(JumpForce(), std::sqrt(2 * Physics::Gravity * std::max(way.y + 1, 0.0f)));
    Rig()->SetVelocity(velocity);
}

void Pufferfish::DamageOnCollision(Player& player, Vec3 point) {
    BossFish::DamageOnCollision(player, point);
    if (Chance->Chance(_swapTargetAfterHitChance)) SetNewTarget(true);
}

// ---- Bad air, on the host

void Pufferfish::LayPoison() {
    Vec3 place = Rig()->WorldCenterOfMass();
    if (_isGrounded) place.y -= _groundDistance;
    if (_poison.DistanceToLast(place) <= _poisonSpacing) return;
    PlacePoison(place); // at once, or the next step would lay it again
    ObserverPlacePoison(place);
}
