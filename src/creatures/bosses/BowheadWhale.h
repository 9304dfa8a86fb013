#pragma once
#include "combat/ExplosionInfo.h"
#include "combat/WeaponInfo.h"
#include "creatures/bosses/BadGround.h"
#include "creatures/bosses/BossFish.h"

// The whales of the fifth island. Sometimes a whale shoots up into the air instead of leaping, and dives at its target;
// its landing is an explosion. The whale from the volcano is a Boss: it starts with such a flight out of the crater,
// spits lava, and after its rage dives several times in a row.
class BowheadWhale : public BossFish {
    COMPONENT(BowheadWhale, BossFish)
public:
    const ExplosionInfo* GetExplosionInfo() const override { return &_info; } // the explosion of its landing
    HeldUses Uses() const override;

protected:
    void OnServerStart() override;
    void OnClientStart() override;
    void OnStep() override;
    void OnDeath(bool isNews) override;
    void OnRage() override;
    void Move() override;
    void AttackTarget() override;
    void DamageOnCollision(Player& player, Vec3 point) override;

private:
    // ---- On the host
    void Fly();
    void UpdateFlight();
    void Dive();
    bool HasLanded() const;
    void OnLanded();
    void RiseThroughGround(bool to);
    void MakeNoise();
    Routine ShootLava(int count);

    // ---- On every peer
    void AddLavaPool(uint8_t projectileType, Vec3 place);
    void MakeNoiseSound();
    void MarkLanding();
    void Burp();
    ObserverCall<> ObserverBurpEffects{this, 4, &BowheadWhale::Burp};
    ObserverCall<> ObserverMakeNoiseSound{this, 5, &BowheadWhale::MakeNoiseSound};

    // ---- Template; metres and seconds. The values with a 2 apply after the rage.
    float _constantTowardsPlayerForce = 5;                        // acceleration while the whale crawls
    float _flyChance = 0.15f, _flyChance2 = 0.33f;                // chance that a leap becomes a flight
    float _forceFlyForceTime = 0.75f, _forceFlyForceTime2 = 0.5f; // seconds of the way up
    float _flyForce = 200, _flyForce2 = 100; // speed upwards, for each second of the way up that is left
    float _flyForceTowardsPlayer = 28, _flyForceTowardsPlayer2 = 18; // speed sideways in a dive
    float _addedFlyingGravity = 28, _addedFlyingGravity2 = 32;       // in a dive
    int _secondPhaseJumps = 3;                                       // in a row
    float _landedCooldown = 1;
    ExplosionInfo _info;

    float _shootLavaChance = 0.25f; // chance for each leap
    int _lavaCount = 6, _lavaBallsCountInAnimation = 10;
    float _lavaDelay = 0.05f;
    Vec3 _lavaPoint; // the blowhole
    WeaponInfo _lavaInfo;
    float _lavaForce = 13, _lavaSpread = 0.6f; // speed, and how far it may vary in each direction
    float _lavaTime = 15, _lavaRadius = 1;     // of each pool

    // ---- State
    BadGround _lavaPools; // host only
    bool _isShootingLava = false;
    bool _isFlying = false, _isInCrater = false;
    float _curFlyUpTime = 0; // seconds of the way up that are left
    int _jumpsLeft = 0;
    bool _justUsedFlyAttack = false;
    double _restsUntil = 0, _nextNoise = 0, _nextMark = 0;
};
