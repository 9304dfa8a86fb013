#include "creatures/bosses/Piranha.h"
#include "audio/AudioManager.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "effects/ParticleManager.h"
#include "engine/physics/Body.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include "items/ItemManager.h"
#include "player/Player.h"

FIELDS(Piranha, _summonSpawnPos, _summonCreature, _summonsPerSpawn, _summonsPerSpawn2, _summonSpawnDelay,
       _summonSpawnDelay2, _perSummonSpawnDelay, _maxSummons, _summonSpawnForce, _summonsToSpawnInAnimation,
       _beforeSummoningAnimTime)

static constexpr float SpitSeconds = 0.3f;

// ---- The small ones, on the host

void Piranha::OnServerStart() {
    BossFish::OnServerStart();
    SpawnSummons();
}

Routine Piranha::SpawnSummons() {
    while (IsAlive()) {
        co_await Seconds{HasRaged() ? _summonSpawnDelay2 : _summonSpawnDelay};
        if (IsHooked() || IsRaging()) continue;
        std::erase_if(_aliveSummons, [](const Ref<Creature>& summon) { return !summon || summon->IsDead(); });
        int wave = HasRaged() ? _summonsPerSpawn2 : _summonsPerSpawn;
        if (PlayerManager::Players->size() > 2) wave++;
        for (int i = 0; i < wave && IsAlive() && std::ssize(_aliveSummons) < _maxSummons; i++) {
            SummonCreature();
            co_await Seconds{_perSummonSpawnDelay};
        }
    }
}

void Piranha::SummonCreature() {
    if (!_summonCreature) return;
    const auto* kind = _summonCreature->Get<Item>();
    Item* summon = ItemManager::SpawnNewItem(kind, object.ToWorld(_summonSpawnPos), Rig()->Rotation());
    summon->RigidbodySync()->StartSimulateLocal();
    summon->Rig()->AddForce(object.Forward() * _summonSpawnForce);
    _aliveSummons.push_back(summon->Get<Creature>());
    ObserverSummonSpawnEffects();
}

Routine Piranha::SpawnBurst() {
    co_await Seconds{_beforeSummoningAnimTime};
    for (int i = 0; i < _summonsToSpawnInAnimation && IsAlive(); i++) {
        SummonCreature();
        co_await Seconds{_perSummonSpawnDelay};
    }
}

// Whoever has beaten the boss may rest where he stands.
void Piranha::DismissSummons() {
    for (const Ref<Creature>& summon : _aliveSummons)
        if (summon) summon->Get<AttackingFish>()->GiveUp();
}

void Piranha::OnServerStop() {
    DismissSummons();
    BossFish::OnServerStop();
}

// ---- On every peer

void Piranha::OnDeath(bool isNews) {
    BossFish::OnDeath(isNews);
    if (IsServer()) DismissSummons();
}

std::string_view Piranha::CurClip() const {
    if (Time::Now() < _spitUntil) return "Spit";
    return BossFish::CurClip();
}

void Piranha::SummonSpawnEffects() {
    _spitUntil = Time::Now() + SpitSeconds;
    ParticleManager::Play("BloodDirectional", object.ToWorld(_summonSpawnPos), object.Forward());
    AudioManager::PlayRandomClipAt("PiranhaVomit_V", object.Position(), false, AudioDistance::Short);
}
