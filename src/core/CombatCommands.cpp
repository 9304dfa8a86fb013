#include "core/CombatCommands.h"
#include "combat/Explosive.h"
#include "combat/Melee.h"
#include "combat/ProjectileManager.h"
#include "combat/Weapon.h"
#include "core/PlayerCommands.h"
#include "core/RigidbodySync.h"
#include "core/ServerSettings.h"
#include "creatures/Creature.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerPunching.h"
#include "player/PlayerVitals.h"

static constexpr int MaxDamage = 99999;
static constexpr float MostKillScore = 50; // that all bonuses together can reach
static constexpr float LongestReach = 50;  // of what can hurt a player, in metres
static constexpr float FastestShot = 2000; // m/s

// A client may report harm to its own player, and what the things do that it simulates.
static bool MayHaveSeenHarm(Connection sender, const Player& victim) {
    if (sender.IsHost() || victim.Owner() == sender) return true;
    return std::any_of(ItemManager::Items->begin(), ItemManager::Items->end(), [&](const Item* item) {
        return item->RigidbodySync()->SyncedSimulator() == sender &&
               Distance(item->object.Position(), victim.Position()) < LongestReach;
    });
}

void CombatCommands::HitPlayer(Connection sender, Ref<Player> player, int damage, Vec3 force, Vec3 position,
                               DamageType type, Ref<Player> playerWhoHit) {
    if (!player || player->IsStopping() || damage <= 0 || damage > MaxDamage) return;
    bool isAttack = playerWhoHit.Untyped();
    if (!(isAttack ? ServerSettings::UseFriendlyFire() : MayHaveSeenHarm(sender, *player))) return;
    player->Vitals()->TakeDamage(damage, force, isAttack);
    if (type != DamageType::NoEffect)
        player->Vitals()->ObserverHit(playerWhoHit, position, force.Normalized(), damage, type);
}

void CombatCommands::HitCreature(Ref<Creature> creature, Ref<Player> playerWhoHit, int damage, Vec3 hitPoint,
                                 Vec3 dir) {
    if (!creature || creature->IsStopping() || damage <= 0 || damage > MaxDamage) return;
    creature->ServerChangeHp(damage, playerWhoHit);
    creature->ObserverHit(playerWhoHit, hitPoint, dir, damage);
}

void CombatCommands::Punch(Ref<Player> player, bool right) {
    player->Punching()->ObserverStartPunching(right);
}

void CombatCommands::SetItemMultiplier(Ref<Item> item, float multiplier) {
    if (multiplier >= 1 && multiplier <= MostKillScore) item->SetKillscoreMultiplier(multiplier);
}

// ---- Shots

// Only the gun in one's own hands shoots.
static bool MayShoot(const Ref<Player>& owner, const WeaponInfo& weapon, Vec3 pos) {
    return PlayerCommands::IsInWorld(pos) && (!weapon.Weapon || weapon.Weapon->SyncedHolder() == owner);
}
static bool IsPossible(Vec3 velocity) { return velocity.Length() < FastestShot; }

void CombatCommands::AddProjectile(Ref<Player> owner, const WeaponInfo& weapon, uint32_t tick, uint32_t id,
                                   Vec3 pos, Vec3 velocity) {
    if (MayShoot(owner, weapon, pos) && IsPossible(velocity))
        ProjectileManager::Instance->ObserverAddProjectile(owner, weapon, tick, id, pos, velocity);
}

void CombatCommands::AddProjectiles(Ref<Player> owner, const WeaponInfo& weapon, uint32_t tick, uint32_t id,
                                    Vec3 pos, const std::vector<Vec3>& velocities) {
    bool isPossible = velocities.size() <= ProjectileManager::MostAtOnce &&
                      std::all_of(velocities.begin(), velocities.end(), IsPossible);
    if (isPossible && MayShoot(owner, weapon, pos))
        ProjectileManager::Instance->ObserverAddProjectiles(owner, weapon, tick, id, pos, velocities);
}

void CombatCommands::ProjectileHitDynamic(Connection shooter, uint32_t id) {
    ProjectileManager::Instance->ObserverProjectileHitDynamic(shooter, id);
}

void CombatCommands::ReloadWeapon(Ref<Weapon> weapon) { weapon->ObserverReload(); }

void CombatCommands::MeleeAttack(Ref<Melee> weapon, bool fromOtherSide) {
    weapon->ObserverStartAttacking(fromOtherSide);
}

void CombatCommands::ActivateExplosive(Ref<Explosive> explosive, uint32_t tick, bool forced, bool instant,
                                       Ref<Player> playerWhoForced) {
    if (explosive && !explosive->IsStopping())
        explosive->ObserverActivate(tick, forced, instant, playerWhoForced);
}
