#include "core/CombatCommands.h"
#include "combat/Explosive.h"
#include "combat/Melee.h"
#include "combat/ProjectileManager.h"
#include "combat/Weapon.h"
#include "core/ItemCommands.h"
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
    bool isAllowed =
        isAttack ? ServerSettings::UseFriendlyFire() && PlayerCommands::MayActFor(sender, playerWhoHit)
                 : MayHaveSeenHarm(sender, *player);
    if (!isAllowed) return;
    player->Vitals()->TakeDamage(damage, force, isAttack);
    if (type != DamageType::NoEffect)
        player->Vitals()->ObserverHit(playerWhoHit, position, force.Normalized(), damage, type);
}

void CombatCommands::HitCreature(Connection sender, Ref<Creature> creature, Ref<Player> playerWhoHit,
                                 int damage, Vec3 hitPoint, Vec3 dir) {
    if (!creature || creature->IsStopping() || damage <= 0 || damage > MaxDamage) return;
    if (!playerWhoHit || !PlayerCommands::MayActFor(sender, playerWhoHit)) return;
    creature->ServerChangeHp(damage, playerWhoHit);
    creature->ObserverHit(playerWhoHit, hitPoint, dir, damage);
}

void CombatCommands::Punch(Connection sender, Ref<Player> player, bool right) {
    if (PlayerCommands::MayActFor(sender, player)) player->Punching()->ObserverStartPunching(right);
}

void CombatCommands::SetItemMultiplier(Connection sender, Ref<Item> item, float multiplier) {
    auto* creature = item && !item->IsStopping() ? item->Get<Creature>() : nullptr;
    if (!creature || !creature->Killer() || !PlayerCommands::MayActFor(sender, creature->Killer())) return;
    if (multiplier >= 1 && multiplier <= MostKillScore) creature->SetKillscoreMultiplier(multiplier);
}

// ---- Shots

// Only the gun in one's own hands shoots.
static bool MayShoot(Connection sender, const Ref<Player>& owner, const WeaponInfo& weapon, Vec3 pos) {
    return PlayerCommands::MayActFor(sender, owner) && PlayerCommands::IsInWorld(pos) &&
           (!weapon.Weapon || weapon.Weapon->SyncedHolder() == owner);
}
static bool IsPossible(Vec3 velocity) { return velocity.Length() < FastestShot; }

void CombatCommands::AddProjectile(Connection sender, Ref<Player> owner, const WeaponInfo& weapon,
                                   uint32_t tick, uint32_t id, Vec3 pos, Vec3 velocity) {
    if (MayShoot(sender, owner, weapon, pos) && IsPossible(velocity))
        ProjectileManager::Instance->ObserverAddProjectile(owner, weapon, tick, id, pos, velocity);
}

void CombatCommands::AddProjectiles(Connection sender, Ref<Player> owner, const WeaponInfo& weapon,
                                    uint32_t tick, uint32_t id, Vec3 pos,
                                    const std::vector<Vec3>& velocities) {
    bool isPossible = velocities.size() <= ProjectileManager::MostAtOnce &&
                      std::all_of(velocities.begin(), velocities.end(), IsPossible);
    if (isPossible && MayShoot(sender, owner, weapon, pos))
        ProjectileManager::Instance->ObserverAddProjectiles(owner, weapon, tick, id, pos, velocities);
}

void CombatCommands::ProjectileHitDynamic(Connection sender, Connection shooter, uint32_t id) {
    if (sender == shooter) ProjectileManager::Instance->ObserverProjectileHitDynamic(shooter, id);
}

void CombatCommands::ReloadWeapon(Connection sender, Ref<Weapon> weapon) {
    if (ItemCommands::MayUse(sender, weapon)) weapon->ObserverReload();
}

void CombatCommands::MeleeAttack(Connection sender, Ref<Melee> weapon, bool fromOtherSide) {
    if (ItemCommands::MayUse(sender, weapon)) weapon->ObserverStartAttacking(fromOtherSide);
}

// Who holds it lights it; one's own shots set off any.
void CombatCommands::ActivateExplosive(Connection sender, Ref<Explosive> explosive, uint32_t tick,
                                       bool forced, bool instant, Ref<Player> playerWhoForced) {
    if (!explosive || explosive->IsStopping()) return;
    if (PlayerCommands::MayActFor(sender, forced ? playerWhoForced : explosive->SyncedHolder()))
        explosive->ObserverActivate(tick, forced, instant, playerWhoForced);
}
