#pragma once
#include "combat/WeaponInfo.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class Player;
struct Hit;

// Everything that flies from a gun or a mouth. Each peer simulates its own copies, which see what they hit; but only
// those of the shooter hurt players, and tell the others when they have hit something that moves. Stands in the scene
// "Game".
class ProjectileManager : public NetComponent {
    COMPONENT(ProjectileManager, NetComponent)
public:
    static inline Static<Ref<ProjectileManager>> Instance;

    struct ProjectileType {
        RECORD(ProjectileType)
        float WidthRadius = 0.02f;
        bool IsHitScan = false; // arrives at once, and leaves a line that thins out
        float HitScanLineFadeSpeed = 6;

        // Kinds of the InstanceManager: in the air, and where it has landed.
        std::string MeshInstance, LandedMeshInstance;
        Vec3 MeshScale = Vec3::One, LandedMeshScale = Vec3::One;
        bool LandedMeshFaceNormal = false; // else it sticks in the way it came

        std::string LandedDecal, HitParticle, HitSound;
        float LandedDecalSize = 0.05f;
        int RandomSounds = 0; // numbered variants of the sound
        float HitSoundVolume = 1;
    };
    // On each peer: the place in the list of types, and where it has come down on solid ground.
    static inline Static<Event<uint8_t, Vec3>> OnLanded;

    static const ProjectileType* GetType(uint8_t typeId); // none when there is no such type
    static int GetProjectileDamage(const WeaponInfo& weaponInfo, const Player* owner, bool fromNpc);

    // Shots of this peer's player, or of an animal that it simulates.
    void AddProjectile(Player* owner, const WeaponInfo& weaponInfo, Vec3 pos, Vec3 velocity,
                       bool fromNpc = false);
    void AddProjectiles(Player* owner, const WeaponInfo& weaponInfo, Vec3 pos,
                        const std::vector<Vec3>& velocities);
    void Clear();
    // What a shot does to whom it hits. Every peer that sees it may say so; only the shooter's own does harm.
    static void Hurt(const ::Hit& hit, Vec3 direction, Player* shooter, int damage, float force,
                     bool fromNpc = false);

    // ---- Host to all: the shooter, what it shot, in which tick, the first number, from where and how fast
    ObserverCall<Ref<Player>, WeaponInfo, uint32_t, uint32_t, Vec3, Vec3> ObserverAddProjectile{
        this, 0, &ProjectileManager::ReceiveAddProjectile};
    ObserverCall<Ref<Player>, WeaponInfo, uint32_t, uint32_t, Vec3, std::vector<Vec3>> ObserverAddProjectiles{
        this, 1, &ProjectileManager::ReceiveAddProjectiles};
    ObserverCall<Connection, uint32_t> ObserverProjectileHitDynamic{
        this, 2, &ProjectileManager::ReceiveProjectileHitDynamic};

protected:
    void OnCreate() override;
    void OnClientStop() override { Clear(); }
    void OnStep() override;
    void OnLateFrame() override;

private:
    struct Projectile {
        uint8_t TypeId = 0;
        uint32_t Id = 0; // of its shooter's
        Ref<Player> Owner;
        Connection Shooter;
        bool IsLocal = false, FromNpc = false;
        uint32_t CatchingUpToDo = 0; // steps that it is behind the shooter's own
        Vec3 SpawnPos, PreviousPosition, Position;
        Vec3 PreviousVelocity, Velocity;
        int Damage = 0;
        float Force = 0, BoatForce = 0, GravityForce = 0;
        float TimeLeft = 0; // seconds
        bool IsDone = false;
    };
    struct Line {
        Vec3 from;
        Quat rotation;
        float length, width; // of the type's, 1 at first
    };
    struct Flight {
        std::vector<Projectile> projectiles;
        std::vector<Line> lines;
        bool isDrawn = false; // since the last frame
    };

    void ReceiveAddProjectile(const Ref<Player>& owner, const WeaponInfo& weaponInfo, uint32_t tick,
                              uint32_t id, Vec3 pos, Vec3 velocity);
    void ReceiveAddProjectiles(const Ref<Player>& owner, const WeaponInfo& weaponInfo, uint32_t tick,
                               uint32_t id, Vec3 pos, const std::vector<Vec3>& velocities);
    void ReceiveProjectileHitDynamic(Connection shooter, uint32_t id);

    void Launch(Projectile first, const WeaponInfo& weaponInfo, const std::vector<Vec3>& velocities);
    void Resolve(const Projectile& projectile); // at once
    float StepsToMove(const Projectile& projectile) const;
    bool Sweep(const Projectile& projectile); // false when its way is over
    void Move(Projectile& projectile) const;

    void Hit(const Projectile& projectile, const ::Hit& hit) const;
    static void HitWater(const Projectile& projectile, Vec3 end);
    static void LandProjectile(const ProjectileType& type, const ::Hit& hit, Vec3 direction);

    void Draw(const ProjectileType& type, Flight& flight);

    std::vector<ProjectileType> _types;
    float _catchUpSpeed = 0.3f; // further steps at a time, for each that is missing; less than 1
    float _maxProjectileRange = 300;
    float _invisibleDist = 1; // from the muzzle

    std::vector<Flight> _flights;              // one for each type
    std::vector<std::vector<Mat4>> _instances; // of the type that is being drawn
    uint32_t _nextId = 0;
};
