#include "creatures/AttackingFish.h"
#include "GameFramework/Chance.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "core/Server.h"
#include "creatures/bosses/BossManager.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"
#include "world/Island.h"

FIELDS(AttackingFish, _onHitDamage, _timeBetweenDamage, _towardsPlayerForce, _attackInAir,
       _airTowardsPlayerForce, _underwaterAttackForceMulti, _setNewTargetDelay, _keepOldVelOnAttackPercent,
       _randomTowardsPlayerDir)

// Leaves out the Creature's part, because all fish of such a kind weigh the same.
void AttackingFish::OnServerStart() {
    Item::OnServerStart();
    PlayerManager::OnPlayerAmountChange->Add(this, [this] {
        // Only the BossManager decides when a boss leaves.
        if (PlayerManager::AlivePlayers->empty() && IsAlive() && !IsBoss())
            DestroyItem(DestroyReason::Default);
    });
}

// ---- Target

void AttackingFish::SetNewTarget(bool random) {
    _curCheckTarget = 0;
    _target = random ? PlayerManager::GetRandomAlivePlayer()
                     : PlayerManager::GetNearestAlivePlayer(Rig()->WorldCenterOfMass());
}

void AttackingFish::UpdateMovement() {
    Fish::UpdateMovement();
    UpdateTarget(false);
}

void AttackingFish::UpdateTarget(bool random) {
    _curCheckTarget += Time::StepLength();
    if (!_target || !_target->Vitals()->IsAlive() || _curCheckTarget >= _setNewTargetDelay)
        SetNewTarget(random);
}

void AttackingFish::InitializeMovement() {
    Fish::InitializeMovement();
    if (_hasGivenUp) return Flee();
    if (_target && !Rig()->IsKinematic()) AttackTarget();
}

// ---- Leaps

void AttackingFish::Flee() {
    if (!IsColliding()) return;
    Vec3 toSea = Flat(object.Position() - *Island::IslandPos).Normalized();
    Rig()->SetVelocity(toSea * _towardsPlayerForce + Vec3::Up * JumpForce());
}

void AttackingFish::AttackTarget() {
    bool isGrounded = IsColliding() || IsInSea() || RigidbodySync()->IsStationary();
    if (!isGrounded && !_attackInAir) return;
    float strength = IsInSea() ? _underwaterAttackForceMulti : 1;
    Vec3 jump = Aim() * (isGrounded ? _towardsPlayerForce : _airTowardsPlayerForce);
    if (isGrounded) jump.y += JumpForce();
    Vec3 old = JumpsOutOfWater() ? Vec3() : Rig()->Velocity() * _keepOldVelOnAttackPercent;
    Rig()->SetVelocity(old + jump * strength);
}

Vec3 AttackingFish::Aim() const {
    Vec3 way = (_target->Position() - Rig()->WorldCenterOfMass()).Normalized();
    Vec3 miss = Chance->InUnitSphere() * _randomTowardsPlayerDir;
    return (way + Flat(miss)).Normalized();
}

// ---- Bites

void AttackingFish::OnCollision(const Contact& contact) {
    if (IsDead() || _hasGivenUp || !RigidbodySync()->IsSimulatedLocal()) return;
    if (Time::Now() - _lastDamageTime < _timeBetweenDamage) return;
    Player* player = PlayerManager::GetPlayerFromBodyPart(&contact.otherObject);
    if (!player) return;
    _lastDamageTime = Time::Now();
    DamageOnCollision(*player, contact.point);
}

void AttackingFish::DamageOnCollision(Player& player, Vec3 point) { Hurt(player, point, DamageType::Bite); }

int AttackingFish::OnHitDamage() const {
    return IsBoss() ? BossManager::GetBossDamage(_onHitDamage) : _onHitDamage;
}

void AttackingFish::Hurt(Player& player, Vec3 point, DamageType type) const {
    Vec3 force = Rig()->Velocity() * GameInfo::Instance->PlayerDeathForceMultiFromCreature;
    Server::Instance->HitPlayer(&player, OnHitDamage(), force, point, type, nullptr);
}
