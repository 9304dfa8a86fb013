#pragma once
#include "creatures/bosses/BossFish.h"

class Template;

// The boss of the second island. Between its leaps it spits out small piranhas, and many of them during its rage.
class Piranha : public BossFish {
    COMPONENT(Piranha, BossFish)
protected:
    void OnServerStart() override;
    void OnServerStop() override;
    void OnDeath(bool isNews) override;
    void OnRage() override { SpawnBurst(); }
    std::string_view CurClip() const override;

private:
    // ---- On the host
    Routine SpawnSummons();
    Routine SpawnBurst();
    void SummonCreature();
    void DismissSummons();

    // ---- On every peer
    void SummonSpawnEffects();
    ObserverCall<> ObserverSummonSpawnEffects{this, 4, &Piranha::SummonSpawnEffects};

    // ---- Template; seconds. The values with a 2 apply after the rage.
    Vec3 _summonSpawnPos; // the mouth
    Template* _summonCreature = nullptr;
    int _summonsPerSpawn = 3, _summonsPerSpawn2 = 6;
    float _summonSpawnDelay = 10, _summonSpawnDelay2 = 8, _perSummonSpawnDelay = 0.15f;
    int _maxSummons = 10;        // no more are spat out while this many of them live
    float _summonSpawnForce = 5; // newtons
    int _summonsToSpawnInAnimation = 12;
    float _beforeSummoningAnimTime = 1;

    std::vector<Ref<Creature>> _aliveSummons;
    double _spitUntil = 0; // the mouth stays open until then
};
