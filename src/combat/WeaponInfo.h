#pragma once
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include <tuple>

class Weapon;

// Describes a shot. Guns, and animals that spit, have one in their templates; it is sent with each shot.
struct WeaponInfo {
    RECORD(WeaponInfo)
    Ref<::Weapon> Weapon;       // the gun that was fired; none for an animal
    uint8_t ProjectileType = 0; // index in the list of ProjectileManager
    int ProjectileDamage = 0;   // only used without a gun
    float ProjectileForce = 0;  // on an item that is hit
    float ProjectileGravity = 0;
    std::string ShootVFX;        // at the muzzle, once for each projectile
    float BoatForceOverride = 0; // 0: the same force as on other things

    auto Wire() {
        return std::tie(Weapon, ProjectileType, ProjectileDamage, ProjectileForce, ProjectileGravity,
                        ShootVFX, BoatForceOverride);
    }
};
