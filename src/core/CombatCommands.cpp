#include "core/CombatCommands.h"
#include "combat/Explosive.h"
#include "combat/Melee.h"
#include "combat/ProjectileManager.h"
#include "combat/Weapon.h"
#include "core/PlayerCommands.h"
#include "core/RigidbodySync.h"
#include "core/ServerSettings.h"
#include "core/VantelUtils.h"
#include "creatures/AttackingFish.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerPunching.h"
#include "player/PlayerVitals.h"
#include "player/Strike.h"
#include <span>

static constexpr int MaxDamage = 999999;
static constexpr float MostKillScore = 50;   // limit for all bonuses of a kill together
static constexpr float BiteReach = 10;       // metres; large, because both may have moved on the host by now
static constexpr float BlowReach = 10;       // metres; large for the same reason
static constexpr float StrongestPush = 1000; // limit for the push that a dying player's body gets

// The host knows which fish bite and who simulates them, so that no guest can invent a bite.
static bool IsBittenBy(const Item& item, const Player& victim, int damage) {
    auto* fish = item.Get<AttackingFish>();
    return fish && fish->IsAlive() && damage <= fish->OnHitDamage() &&
           Distance(fish->object.Position(), victim.Position()) < BiteReach;
}

// Each peer reports the harm that its own player takes from falls and the sea, and the bites of the fish that it
// simulates.
static bool MayReportHarm(Connection sender, const Player& victim, int damage) {
    if (sender.IsHost() || victim.Owner() == sender) return true;
    return std::ranges::any_of(*ItemManager::Items, [&](const Item* item) {
        return item->RigidbodySync()->SyncedSimulator() == sender && IsBittenBy(*item, victim, damage);
    });
}

void CombatCommands::HitPlayer(Connection sender, Ref<Player> player, int damage, Vec3 force, Vec3 position,
                               DamageType type, Ref<Player> playerWhoHit) {
    if (!player || player->IsStopping() || damage <= 0 || damage > MaxDamage) return;
    bool isAttack = playerWhoHit.Untyped();
    if (!(isAttack ? ServerSettings::UseFriendlyFire() : MayReportHarm(sender, *player, damage))) return;
    player->Vitals()->TakeDamage(damage, VantelUtils::Limited(force, StrongestPush), isAttack);
    if (type != DamageType::NoEffect)
        player->Vitals()->ObserverHit(playerWhoHit, position, force.Normalized(), damage, type);
}

void CombatCommands::HitCreature(Ref<Creature> creature, Ref<Player> playerWhoHit, int damage, Vec3 hitPoint,
                                 Vec3 dir) {
    if (!creature || creature->IsStopping() || damage <= 0 || damage > MaxDamage) return;
    creature->ServerChangeHp(damage, playerWhoHit);
    creature->ObserverHit(playerWhoHit, hitPoint, dir, damage);
}

// ---- Blows

// Without a target, each peer looks for one itself at the end of the blow.
static Strike InReach(const Player& attacker, const Ref<Object>& target, Vec3 point) {
    Strike strike{target, point};
    bool isInReach = target && Distance(strike.WorldPoint(), attacker.Position()) < BlowReach;
    return isInReach ? strike : Strike{};
}

void CombatCommands::Punch(Ref<Player> player, Ref<Object> target, bool right, Vec3 targetHitPoint) {
    Strike strike = InReach(*player, target, targetHitPoint);
    player->Punching()->ObserverStartPunching(strike.Target, right, strike.Point);
}

void CombatCommands::MeleeAttack(Ref<Melee> weapon, Ref<Object> target, bool right, Vec3 targetHitPoint) {
    Strike strike = InReach(*weapon->SyncedHolder(), target, targetHitPoint);
    weapon->ObserverStartAttacking(strike.Target, right, strike.Point);
}

void CombatCommands::SetItemMultiplier(Ref<Item> item, float multiplier) {
    if (multiplier >= 1 && multiplier <= MostKillScore) item->SetKillscoreMultiplier(multiplier);
}

// ---- Shots

// Players may only shoot with the gun in their own hands, and only as that gun can. Animals shoot on the host, in the
// name of the host's player.
static bool MayShoot(const Player& owner, const Ref<Weapon>& gun, std::span<const Vec3> velocities) {
    if (!gun) return owner.Owner().IsHost();
    return gun->SyncedHolder() == &owner && gun->ShootsLike(velocities) && gun->CountShot();
}

// The effect of a shot comes from the host's own copy of the gun, whatever a guest says about the gun.
static const WeaponInfo& InfoOf(const WeaponInfo& told) { return told.Weapon ? told.Weapon->Info() : told; }

void CombatCommands::AddProjectile(Ref<Player> owner, const std::optional<WeaponInfo>& weapon, uint32_t tick,
                                   uint32_t id, Vec3 pos, Vec3 velocity) {
    if (weapon && PlayerCommands::IsInWorld(pos) && MayShoot(*owner, weapon->Weapon, {&velocity, 1}))
        ProjectileManager::Instance->ObserverAddProjectile(owner, InfoOf(*weapon), tick, id, pos, velocity);
}

void CombatCommands::AddProjectiles(Ref<Player> owner, const std::optional<WeaponInfo>& weapon, uint32_t tick,
                                    uint32_t id, Vec3 pos, const std::vector<Vec3>& velocities) {
    if (weapon && PlayerCommands::IsInWorld(pos) && MayShoot(*owner, weapon->Weapon, velocities))
        ProjectileManager::Instance->ObserverAddProjectiles(owner, InfoOf(*weapon), tick, id, pos,
                                                            velocities);
}

void CombatCommands::ProjectileHitDynamic(Connection shooter, uint32_t id) {
    ProjectileManager::Instance->ObserverProjectileHitDynamic(shooter, id);
}

void CombatCommands::ReloadWeapon(Ref<Weapon> weapon) { weapon->ObserverReload(); }

void CombatCommands::ActivateExplosive(Ref<Explosive> explosive, uint32_t tick, bool forced, bool instant,
                                       Ref<Player> playerWhoForced) {
    if (!explosive || explosive->IsStopping() || explosive->IsInInventory()) return;
    Vec3 place = explosive->object.Position();
    if (!playerWhoForced || PlayerCommands::IsWithin(*playerWhoForced, place, PlayerCommands::ShotReach))
        explosive->ObserverActivate(tick, forced, instant, playerWhoForced);
}
