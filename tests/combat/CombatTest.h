#pragma once
#include "combat/Attachments.h"
#include "combat/Weapon.h"
#include "engine/input/InputActions.h"
#include "engine/math/Math.h"
#include "items/ItemTest.h"
#include "player/PlayerCamera.h"
#include "player/PlayerVitals.h"

// A host and a guest in the scene "DevIsland"; the host holds a gun.
struct CombatTest : ItemTest {
    static constexpr float Standing = Floor + 0.9f;
    uint32_t gun = 0;

    void Arm(const char* kind, GameWorld& owner) {
        gun = Spawn(kind, Me(owner).Position() + Vec3{0, 1, 1});
        host.Run(0.2f);
        Take(owner, gun);
        host.Run(1);
    }
    Weapon& Gun(GameWorld& world) { return static_cast<Weapon&>(*Find(world, gun)); }

    void Stand(GameWorld& world, Vec3 position, float yaw = 0) {
        Bring(world, position, yaw);
        world.Run(0.5f);
    }
    void Pull(GameWorld& world) { Gun(world).PrimaryInput({}); }
    void Release(GameWorld& world) { Gun(world).PrimaryInputCancel({}); }
};
