#pragma once
#include "core/DamageType.h"
#include "engine/math/Quat.h"

class Body;
class Item;
class Player;

// Small things that many parts of the game do.
class VantelUtils {
public:
    // The shortest turn from one rotation to the other: its axis, as long as its angle in radians.
    static Vec3 GetAngularVelocityToTarget(Quat current, Quat target);

    // The same way, but no longer than that.
    static Vec3 Limited(Vec3 vector, float longest);
    static bool AreVectorsEqual(Vec3 a, Vec3 b, float epsilon);
    static bool AreQuaternionsEqual(Quat a, Quat b, float epsilon); // as rotations
    static bool CheckIfStationary(const Body& rigToCheck);
    static bool AllPlayersNearbyCheck(Vec3 point, float dist);
    // Whether it has fallen through the ground; if so, and if this peer moves it, it is put on top.
    static bool TryMoveItemFromUnderLevel(Item& item);

    // ---- What a hit looks and sounds like, on this peer. `dir` is the way of the blow; `hp` and `health` are what the
    // victim had before. Without `playerWhoHit` it was a creature, a fall or the like.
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
