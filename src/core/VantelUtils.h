#pragma once
#include "core/DamageType.h"
#include "engine/math/Quat.h"

class Body;
class Item;
class Player;

// Small helpers that many parts of the game use.
class VantelUtils {
public:
    // The shortest turn from one rotation to the other. The vector is its axis; its length is the angle in radians.
    static Vec3 GetAngularVelocityToTarget(Quat current, Quat target);

    // The vector with the same direction, but no longer than `longest`.
    static Vec3 Limited(Vec3 vector, float longest);
    static bool AreVectorsEqual(Vec3 a, Vec3 b, float epsilon);     // not used yet
    static bool AreQuaternionsEqual(Quat a, Quat b, float epsilon); // as rotations
    static bool CheckIfStationary(const Body& rigToCheck);
    static bool AllPlayersNearbyCheck(Vec3 point, float dist);
    // Returns whether the item has fallen through the ground. If this peer simulates the item, it is put back on top.
    static bool TryMoveItemFromUnderLevel(Item& item);

    // ---- How a hit looks and sounds, on this peer. `dir` is the direction of the blow; `hp` and `health` are what the
    // victim had before. Without `playerWhoHit`, a creature, a fall or something similar hurt the victim.
    static void PlayBloodEffects(Vec3 point, Vec3 dir, int damage, float bloodSizeMultiplier = 1,
                                 bool useSmallBloodParticles = false, bool noDecals = false);
    static void PlayCreatureHitEffects(Vec3 point, Vec3 dir, int damage, float bloodSizeMultiplier,
                                       bool useSmallBloodParticles, bool isDead, int hp,
                                       const Player* playerWhoHit);
    static void PlayPlayerHitEffects(Vec3 point, Vec3 dir, int damage, const Player& player,
                                     const Player* playerWhoHit, int health, DamageType type);
    static void PlayDeadPlayerHitEffects(Vec3 point, Vec3 dir, int damage, const Player* playerWhoHit,
                                         bool noDecals);
};
