#pragma once
#include "combat/WeaponInfo.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class Player;
struct Hit;

// Everything that is shot from a gun or an animal's mouth. Each peer simulates its own copy of a shot, which finds what
// it hits. Only the shooter's own copy hurts players and tells the others when it has hit something that moves. Stands
// in the scene "Game".
class ProjectileManager : public NetComponent {
    COMPONENT(ProjectileManager, NetComponent)
public:
    static inline Static<Ref<ProjectileManager>> Instance;

    struct ProjectileType {
        RECORD(ProjectileType)
        float WidthRadius = 0.02f;
        bool IsHitScan = false; // hits at once, and leaves a line that fades
        float HitScanLineFadeSpeed = 6;

        // Names in the InstanceManager: while flying, and after landing.
        std::string MeshInstance, LandedMeshInstance;
        Vec3 MeshScale = Vec3::One, LandedMeshScale = Vec3::One;
        bool LandedMeshFaceNormal = false; // otherwise it keeps the direction in which it flew

        std::string LandedDecal, HitParticle, HitSound;
        float LandedDecalSize = 0.05f;
        bool LandsOnBoat = true; // otherwise it only pushes the boat
        float HitSoundVolume = 1;
    };
    // Raised on each peer with the index of the type and the place, when a shot comes down on solid ground.
    static inline Static<Event<uint8_t, Vec3>> OnLanded;

    static const ProjectileType* GetType(uint8_t typeId); // returns none for an unknown type
    static int GetProjectileDamage(const WeaponInfo& weaponInfo, const Player* owner, bool fromNpc);

    // Adds a shot of this peer's player, or of an animal that this peer simulates.
    void AddProjectile(Player* owner, const WeaponInfo& weaponInfo, Vec3 pos, Vec3 velocity,
                       bool fromNpc = false);
    void AddProjectiles(Player* owner, const WeaponInfo& weaponInfo, Vec3 pos,
                        const std::vector<Vec3>& velocities);
    void Clear();
    // Applies a hit to its victim. Every peer that sees the hit may call this; only the shooter's own peer does harm.
    static void Hurt(const ::Hit& hit, Vec3 direction, Player* shooter, int damage, float force,
                     bool fromNpc = false);

    // ---- From the host to all: the shooter, the weapon, the tick, the first shot's number, where from and how fast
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
        uint32_t Id = 0; // the shooter's count of shots
        Ref<Player> Owner;
        Connection Shooter;
        bool IsLocal = false, FromNpc = false;
        uint32_t CatchingUpToDo = 0; // steps that this copy is behind the shooter's own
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
        float length, width; // relative to the type's; 1 at first
    };
    struct Flight {
        std::vector<Projectile> projectiles;
        std::vector<Line> lines;
        bool isDrawn = false; // whether it was drawn in the last frame
    };

    void ReceiveAddProjectile(const Ref<Player>& owner, const WeaponInfo& weaponInfo, uint32_t tick,
                              uint32_t id, Vec3 pos, Vec3 velocity);
    void ReceiveAddProjectiles(const Ref<Player>& owner, const WeaponInfo& weaponInfo, uint32_t tick,
                               uint32_t id, Vec3 pos, const std::vector<Vec3>& velocities);
    void ReceiveProjectileHitDynamic(Connection shooter, uint32_t id);

    void Launch(Projectile first, const WeaponInfo& weaponInfo, const std::vector<Vec3>& velocities);
    void Resolve(const Projectile& projectile); // lets a hit-scan shot arrive at once
    float StepsToMove(const Projectile& projectile) const;
    bool Sweep(const Projectile& projectile); // returns false when the shot has ended
    void Move(Projectile& projectile) const;

    void Hit(const Projectile& projectile, const ::Hit& hit) const;
    static void HitWater(const Projectile& projectile, Vec3 end);
    static void LandProjectile(const ProjectileType& type, const ::Hit& hit, Vec3 direction);

    void Draw(const ProjectileType& type, Flight& flight);

    std::vector<ProjectileType> _types;
    float _catchUpSpeed = 0.3f; // extra steps at a time, for each step that the shot is behind; less than 1
    float _maxProjectileRange = 300;
    float _invisibleDist = 1; // metres from the muzzle in which the shot isn't drawn

    std::vector<Flight> _flights;              // one for each type of projectile
    std::vector<std::vector<Mat4>> _instances; // of the type that is being drawn
    uint32_t _nextId = 0;
};
