#pragma once
#include "core/DamageType.h"
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include "engine/net/Connection.h"

class Creature;
class Explosive;
class Item;
class Melee;
class Player;
class Weapon;
struct WeaponInfo;

// The host's answers to what clients say about fights. Whoever sees a hit reports it; a refused report changes nothing.
class CombatCommands {
public:
    // Without an attacker: by a creature, a fall or the sea.
    static void HitPlayer(Connection sender, Ref<Player> player, int damage, Vec3 force, Vec3 position,
                          DamageType type, Ref<Player> playerWhoHit);
    static void HitCreature(Ref<Creature> creature, Ref<Player> playerWhoHit, int damage, Vec3 hitPoint,
                            Vec3 dir);
    // Everyone else sees the blow.
    static void Punch(Ref<Player> player, bool right);
    // The killer's peer tells how much more the kill is worth.
    static void SetItemMultiplier(Ref<Item> item, float multiplier);

    // ---- Shots, which everyone simulates; the number is one of the shooter's own
    static void AddProjectile(Ref<Player> owner, const WeaponInfo& weapon, uint32_t tick, uint32_t id,
                              Vec3 pos, Vec3 velocity);
    static void AddProjectiles(Ref<Player> owner, const WeaponInfo& weapon, uint32_t tick, uint32_t id,
                               Vec3 pos, const std::vector<Vec3>& velocities);
    static void ProjectileHitDynamic(Connection shooter, uint32_t id);
    static void ReloadWeapon(Ref<Weapon> weapon);
    static void MeleeAttack(Ref<Melee> weapon, bool fromOtherSide);
    static void ActivateExplosive(Ref<Explosive> explosive, uint32_t tick, bool forced, bool instant,
                                  Ref<Player> playerWhoForced);
};
