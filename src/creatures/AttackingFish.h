#pragma once
#include "core/DamageType.h"
#include "creatures/Fish.h"

struct Contact;

// A fish that flops towards the nearest player instead of the sea, and bites.
class AttackingFish : public Fish {
    COMPONENT(AttackingFish, Fish)
public:
    int OnHitDamage() const; // a boss hits harder the more players there are

    // Host only. From now on the fish harms nobody and flops back to the sea.
    void GiveUp() { _hasGivenUp = true; }

protected:
    void OnServerStart() override;
    void OnCollision(const Contact& contact) override;

    void UpdateMovement() override;
    void InitializeMovement() override;
    virtual void AttackTarget(); // called with each flop while the fish has a target
    virtual void DamageOnCollision(Player& player, Vec3 point);
    void Hurt(Player& player, Vec3 point, DamageType type) const;

    // Called in each step. Chooses a new target from time to time, and when the target has died.
    void UpdateTarget(bool random);
    void SetNewTarget(bool random);
    const Ref<Player>& Target() const { return _target; }

private:
    Vec3 Aim() const;
    void Flee();

    // ---- Template
    int _onHitDamage = 25;
    float _timeBetweenDamage = 0.5f;
    float _towardsPlayerForce = 5; // metres a second
    bool _attackInAir = true;
    float _airTowardsPlayerForce = 2;
    float _underwaterAttackForceMulti = 2;
    float _setNewTargetDelay = 5;
    float _keepOldVelOnAttackPercent = 0.5f;
    float _randomTowardsPlayerDir = 0.1f; // 0: always straight at the target; 1: up to 45 degrees to the side

    // ---- State
    Sync<bool> _hasGivenUp{this, 11}; // the fish harms nobody any more
    Ref<Player> _target;
    float _curCheckTarget = 0; // seconds since the target was chosen
    double _lastDamageTime = -1;
};
