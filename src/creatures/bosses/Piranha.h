#pragma once
#include "creatures/AttackingFish.h"
#include "creatures/bosses/BossTumble.h"

class Template;

// The boss of the second island. Hops after the nearest player, crouches and leaps at him; in between it spits out small
// ones of its kind. With half of its health gone it flies into a rage, in which nothing hurts it and more of them come.
class Piranha : public AttackingFish {
    COMPONENT(Piranha, AttackingFish)
protected:
    void OnServerStart() override;
    void UpdateMovement() override;
    void InitializeMovement() override;
    std::string_view CurClip() const override;

private:
    // ---- On the host
    Routine SpawnSummons();
    Routine Rage();
    void SummonCreature();
    size_t MostSummons() const;
    void FaceTarget();

    // ---- On every peer
    void SummonSpawnEffects();
    void Crouch();
    ObserverCall<> ObserverSummonSpawnEffects{this, 4, &Piranha::SummonSpawnEffects};
    ObserverCall<> ObserverCrouch{this, 5, &Piranha::Crouch};

    // ---- Template; seconds. The second values hold after the rage.
    Vec3 _summonSpawnPos; // its mouth
    Template* _summonCreature = nullptr;
    int _summonsPerSpawn = 3, _summonsPerSpawn2 = 5;
    float _summonSpawnDelay = 10, _summonSpawnDelay2 = 8, _perSummonSpawnDelay = 0.15f;
    int _maxSummons = 6, _maxSummons2 = 9; // for one player
    float _summonSpawnForce = 7;           // metres a second
    int _summonsToSpawnInAnimation = 6;
    float _crouchTime = 0.6f; // before each leap
    BossTumble _rage{.Seconds = 1, .UpVel = 1, .AngVel = 25};

    // ---- State
    std::vector<Ref<Creature>> _aliveSummons;
    bool _hasRaged = false, _isRaging = false;
    double _leapTime = -1;                   // after it has crouched
    double _crouchUntil = 0, _spitUntil = 0; // as it is seen
};
