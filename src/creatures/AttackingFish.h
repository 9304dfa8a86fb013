#pragma once
#include "creatures/Fish.h"

struct Contact;

// Flops at the nearest player instead of the sea, and bites.
class AttackingFish : public Fish {
    COMPONENT(AttackingFish, Fish)
public:
    int OnHitDamage() const { return _onHitDamage; }

protected:
    void OnServerStart() override;
    void OnCollision(const Contact& contact) override;

    void UpdateMovement() override;
    void InitializeMovement() override;
    virtual void DamageOnCollision(Player& player, Vec3 point);

    // For one step: another one now and then, and in place of the dead.
    void UpdateTarget(bool random);
    void SetNewTarget(bool random);
    const Ref<Player>& Target() const { return _target; }

private:
    void AttackTarget();
    Vec3 Aim() const;

    // ---- Template
    int _onHitDamage = 25;
    float _timeBetweenDamage = 0.5f;
    float _towardsPlayerForce = 5; // metres a second
    bool _attackInAir = true;
    float _airTowardsPlayerForce = 2;
    float _underwaterAttackForceMulti = 2;
    float _setNewTargetDelay = 5;
    float _keepOldVelOnAttackPercent = 0.5f;
    float _randomTowardsPlayerDir = 0.1f; // 0 never misses, 1 is up to 45 degrees off

    // ---- State
    Ref<Player> _target;
    float _curCheckTarget = 0; // seconds since it was chosen
    double _lastDamageTime = -1;
};
