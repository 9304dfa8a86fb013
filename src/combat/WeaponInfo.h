#pragma once
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include <tuple>

class Weapon;

// What a shot is like. Guns and animals that spit have one in their templates; it travels with each shot.
struct WeaponInfo {
    RECORD(WeaponInfo)
    Ref<::Weapon> Weapon;       // that fired; none for an animal
    uint8_t ProjectileType = 0; // place in the list of ProjectileManager
    int ProjectileDamage = 0;   // counts only without a gun
    float ProjectileForce = 0;  // given to a thing that is hit
    float ProjectileGravity = 0;
    std::string ShootVFX;        // at the muzzle, for each projectile
    float BoatForceOverride = 0; // 0: as everything else

    auto Wire() {
        return std::tie(Weapon, ProjectileType, ProjectileDamage, ProjectileForce, ProjectileGravity,
                        ShootVFX, BoatForceOverride);
    }
};
