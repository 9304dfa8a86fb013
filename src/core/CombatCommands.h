#pragma once
#include "core/DamageType.h"
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include "engine/net/Connection.h"
#include <optional>

class Creature;
class Explosive;
class Item;
class Melee;
class Object;
class Player;
class Weapon;
struct WeaponInfo;

// The host's answers to what clients say about fights. The peer that sees a hit reports it; a refused report changes
// nothing.
class CombatCommands {
public:
    // Without an attacker, the harm comes from a creature, a fall or the sea.
    static void HitPlayer(Connection sender, Ref<Player> player, int damage, Vec3 force, Vec3 position,
                          DamageType type, Ref<Player> playerWhoHit);
    static void HitCreature(Ref<Creature> creature, Ref<Player> playerWhoHit, int damage, Vec3 hitPoint,
                            Vec3 dir);
    // Shows the blow to all other peers. The point is relative to the target.
    static void Punch(Ref<Player> player, Ref<Object> target, bool right, Vec3 targetHitPoint);
    static void MeleeAttack(Ref<Melee> weapon, Ref<Object> target, bool right, Vec3 targetHitPoint);
    // Multiplies what a killed creature is worth, by the bonuses that its killer has earned.
    static void SetItemMultiplier(Ref<Item> item, float multiplier);

    // ---- Shots. Every peer simulates them; `id` is the shooter's own count of shots.
    static void AddProjectile(Ref<Player> owner, const std::optional<WeaponInfo>& weapon, uint32_t tick,
                              uint32_t id, Vec3 pos, Vec3 velocity);
    static void AddProjectiles(Ref<Player> owner, const std::optional<WeaponInfo>& weapon, uint32_t tick,
                               uint32_t id, Vec3 pos, const std::vector<Vec3>& velocities);
    static void ProjectileHitDynamic(Connection shooter, uint32_t id);
    static void ReloadWeapon(Ref<Weapon> weapon);
    static void ActivateExplosive(Ref<Explosive> explosive, uint32_t tick, bool forced, bool instant,
                                  Ref<Player> playerWhoForced);
};
