#pragma once
#include "combat/ExplosionInfo.h"
#include "combat/WeaponInfo.h"
#include "creatures/bosses/BadGround.h"
#include "creatures/bosses/BossFish.h"

class AudioSource;

// The whales of the fifth island. Between their leaps they rise into the air, hang over somebody's head, and come down
// like a rock: whoever sees the ring on the ground should leave it. The one that has been in the volcano, which is a Boss,
// also spits lava, and after its rage comes down several times in a row.
class BowheadWhale : public BossFish {
    COMPONENT(BowheadWhale, BossFish)
public:
    const ExplosionInfo* GetExplosionInfo() const override { return &_info; } // of its landing

protected:
    void OnServerStart() override;
    void OnStep() override;
    void OnDeath(bool isNews) override;
    void OnRage() override { ShootLava(_lavaBallsCountInAnimation); }
    void Move() override;
    void Leap() override;
    void DamageOnCollision(Player& player, Vec3 point) override;

private:
    // ---- On the host
    void Fly();
    void UpdateFlight();
    Vec3 PlaceBelow() const;
    Vec3 FlightVelocity() const;
    void OnLanded();
    Routine ShootLava(int count);
    void AddLavaPool(uint8_t projectileType, Vec3 place);

    // ---- On every peer
    void MakeNoiseSound();
    void MarkLanding(Vec3 place);
    void Burp();
    ObserverCall<> ObserverMakeNoiseSound{this, 5, &BowheadWhale::MakeNoiseSound};
    ObserverCall<Vec3> ObserverMarkLanding{this, 6, &BowheadWhale::MarkLanding};
    ObserverCall<> ObserverBurpEffects{this, 7, &BowheadWhale::Burp};

    // ---- Template; metres and seconds. The second values hold after the rage.
    float _flyChance = 0.3f, _flyChance2 = 0.5f; // that a leap becomes a flight
    float _flyAboveHeight = 3;                   // and always when its target stands so much higher
    float _riseTime = 0.8f, _aimTime = 1, _hangTime = 0.85f;
    float _riseSpeed = 14, _chaseSpeed = 13, _diveSpeed = 26;
    int _secondPhaseJumps = 3; // in a row
    ExplosionInfo _info;

    float _shootLavaChance = 0.35f;
    int _lavaCount = 6, _lavaBallsCountInAnimation = 14;
    float _lavaDelay = 0.07f;
    Vec3 _lavaPoint; // its blowhole
    WeaponInfo _lavaInfo;
    float _lavaForce = 13, _lavaSpread = 0.6f; // metres a second, and how far to all sides
    float _lavaTime = 6, _lavaRadius = 1;      // of a pool

    // ---- State
    BadGround _lavaPools;
    float _flightTime = -1; // less than 0: it is on the ground
    int _jumpsLeft = 0;
    bool _justUsedFlyAttack = false, _isAiming = false;
};
