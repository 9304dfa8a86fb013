#include "creatures/bosses/Piranha.h"
#include "audio/AudioManager.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "creatures/bosses/BossManager.h"
#include "effects/ParticleManager.h"
#include "effects/VFXManager.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include "items/ItemManager.h"
#include "player/Player.h"

FIELDS(Piranha, _summonSpawnPos, _summonCreature, _summonsPerSpawn, _summonsPerSpawn2, _summonSpawnDelay,
       _summonSpawnDelay2, _perSummonSpawnDelay, _maxSummons, _maxSummons2, _summonSpawnForce,
       _summonsToSpawnInAnimation, _crouchTime, _rage)

static constexpr float SpitSeconds = 0.3f;
static constexpr float SpitRise = 3;          // metres a second
static constexpr float PitchPerSpeed = 0.12f; // of a fish in the air

// ---- Its young, on the host

void Piranha::OnServerStart() {
    AttackingFish::OnServerStart();
    SpawnSummons();
}

size_t Piranha::MostSummons() const {
    return (_hasRaged ? _maxSummons2 : _maxSummons) + PlayerManager::Players->size() - 1;
}

Routine Piranha::SpawnSummons() {
    while (IsAlive()) {
        co_await Seconds{_hasRaged ? _summonSpawnDelay2 : _summonSpawnDelay};
        if (IsHooked() || _isRaging) continue;
        std::erase_if(_aliveSummons, [](const Ref<Creature>& summon) { return !summon || summon->IsDead(); });
        int wave = _hasRaged ? _summonsPerSpawn2 : _summonsPerSpawn;
        for (int i = 0; i < wave && IsAlive() && _aliveSummons.size() < MostSummons(); i++) {
            SummonCreature();
            co_await Seconds{_perSummonSpawnDelay};
        }
    }
}

void Piranha::SummonCreature() {
    const auto* kind = _summonCreature->Get<Item>();
    Item* summon = ItemManager::SpawnNewItem(kind, object.ToWorld(_summonSpawnPos), Rig()->Rotation());
    summon->RigidbodySync()->StartSimulateLocal();
    summon->Rig()->SetVelocity(object.Forward() * _summonSpawnForce + Vec3::Up * SpitRise);
    _aliveSummons.push_back(summon->Get<Creature>());
    ObserverSummonSpawnEffects();
}

Routine Piranha::Rage() {
    _hasRaged = _isRaging = true;
    BossManager::ToggleImmortal(true);
    co_await Seconds{_rage.Seconds};
    for (int i = 0; i < _summonsToSpawnInAnimation; i++) {
        SummonCreature();
        co_await Seconds{_perSummonSpawnDelay};
    }
    BossManager::ToggleImmortal(false);
    _isRaging = false;
}

// ---- Movement

void Piranha::UpdateMovement() {
    if (IsServer() && !_hasRaged && BossManager::IsInSecondPhase()) Rage();
    if (_isRaging) return _rage.Whirl(*Rig());
    AttackingFish::UpdateMovement();
    if (!IsHooked() && Target()) FaceTarget();
}

void Piranha::FaceTarget() {
    Vec3 way = Target()->Position() - object.Position();
    way.y = 0;
    TurnTo(Quat::Look(way.Normalized() + Vec3::Up * (Rig()->Velocity().y * PitchPerSpeed)));
}

// Called again and again until it leaps. It is seen to crouch first, so that one can step aside.
void Piranha::InitializeMovement() {
    if (!IsInSea() && !IsHooked()) {
        if (_leapTime < 0) {
            _leapTime = Time::Now() + _crouchTime;
            ObserverCrouch();
        }
        if (Time::Now() < _leapTime) return;
        _leapTime = -1;
    }
    AttackingFish::InitializeMovement();
}

// ---- On every peer

std::string_view Piranha::CurClip() const {
    if (Time::Now() < _spitUntil) return "Spit";
    return Time::Now() < _crouchUntil ? "Crouch" : AttackingFish::CurClip();
}

void Piranha::Crouch() {
    _crouchUntil = Time::Now() + _crouchTime;
    AudioManager::PlayRandomClipAt("PiranhaVomit_V", 1, 2, object.Position(), true, AudioDistance::Short,
                                   0.5f, 0.1f);
}

void Piranha::SummonSpawnEffects() {
    _spitUntil = Time::Now() + SpitSeconds;
    ParticleManager::Play("BloodDirectional", object.ToWorld(_summonSpawnPos), object.Forward());
    AudioManager::PlayRandomClipAt("PiranhaVomit_V", 1, 2, object.Position(), false, AudioDistance::Short, 1,
                                   0.1f);
}
