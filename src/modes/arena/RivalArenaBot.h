#pragma once
#include "combat/Attackable.h"
#include "engine/animation/Puppet.h"
#include "modes/arena/RivalArenaMatch.h"

class ClipPlayer;
class Item;
class Mesh;
class MeshRenderer;
class NavAgent;
class SkinnedMeshRenderer;
class WorldText;

// A bot, on the player's side or against it. It can do what a player can: it sees only what is in front of it, needs a
// moment to aim, shoots in bursts, reloads, looks for better weapons, and hides when it is weak.
class RivalArenaBot : public Attackable {
    COMPONENT(RivalArenaBot, Attackable)
public:
    // After the clip has moved the legs, before the arms are moved.
    static constexpr int LateOrder = Puppet::LateOrder + 1;
    using Team = RivalArenaMatch::Team;

    void Initialize(RivalArenaMatch& match, Team team, int index, std::string name);

    Team GetTeam() const { return _team; }
    bool IsAlive() const { return _health > 0; }
    const std::string& DisplayName() const { return _name; }
    Vec3 Eye() const { return object.Position() + Vec3::Up * EyeHeight; }
    std::optional<Vec3> PlaceToAimAt() const override;

    void TakeDamage(int damage, const std::string& attacker, bool byPlayer);
    void LocalHit(const Attack& attack) override; // only shots hurt, and only red bots

protected:
    void OnFrame() override;
    void OnLateFrame() override;

private:
    static constexpr float EyeHeight = 1.45f;
    struct Gun {
        RECORD(Gun)
        Template* Kind = nullptr;
        int Magazine = 24, Damage = 18;
        int Burst = 4;          // shots before the bot aims again
        float Interval = 0.23f; // seconds between them
        float IdealRange = 10;  // metres
    };
    struct Target {
        Ref<RivalArenaBot> bot;
        bool isPlayer = false;
        explicit operator bool() const { return bot || isPlayer; }
        bool operator==(const Target&) const = default;
    };

    struct Arm {
        Ref<Object> upper, lower, hand;
    };

    // ---- Mind
    void Think();
    Target ChooseTarget() const;
    void ChooseDestination();
    Vec3 ChooseCombatPosition();
    bool SeekWeapon();
    Item* FindWeapon() const;
    bool IsReloading() const;
    bool IsThere(const Target& target) const;  // the target exists and is alive
    static Vec3 PlaceOf(const Target& target); // where to aim: a player's middle, a bot's eyes

    // ---- Senses
    bool CanSee(const Target& target) const;

    // ---- Body
    void Equip(const Gun& gun);
    const Gun* FindGun(const Item& item) const; // none if the bot can't use the item
    Arm FindArm(std::string_view side) const;
    void Fight();
    void Reload();
    void TurnToTarget();
    void Walk();
    void Fire();
    void ShowShot(Vec3 end);
    static void Aim(const Arm& arm, Vec3 elbow, Vec3 hand);
    void StandOnGround();
    void Die();
    void DropWeapon();
    Vec3 FindWayToFall() const; // from the feet to the head of the bot when it lies
    Routine Fall();

    // ---- Template
    Ref<NavAgent> _agent;
    Ref<SkinnedMeshRenderer> _figure;
    Ref<WorldText> _label;        // shows the bot's name
    std::vector<Mesh*> _uniforms; // blue and red
    std::vector<Gun> _guns;       // the bot begins with the first one
    Ref<ClipPlayer> _steps;
    Ref<MeshRenderer> _gunModel, _tracer;
    Ref<Object> _flash;
    float _sight = 30;            // metres
    float _spread = 1.3f;         // degrees; a shot misses by at most so much to each side
    float _turnSpeed = 240;       // degrees per second
    Vec2 _reaction{0.35f, 0.65f}; // least and most seconds before the first shot at a new target
    float _reloadSeconds = 2.1f;
    int _weak = 34; // the bot hides when its health is this or less

    // ---- State
    Ref<RivalArenaMatch> _match;
    Team _team = RivalArenaMatch::Blue;
    std::string _name;
    int _health = 100, _armor = 50;
    Arm _right, _left;

    const Gun* _gun = nullptr;
    int _ammo = 0, _burstShots = 0;
    Ref<Item> _pickup; // the weapon that the bot is walking to

    Target _target;
    Vec3 _lastSeen, _combatPosition;
    int _route = 0;
    bool _walks = false;
    float _ground = 0; // metres from the bot's place up to the ground under its feet
    double _lastSeenAt = -100, _nextThink = 0, _nextPath = 0, _nextTactic = 0, _nextShot = 0,
           _reloadUntil = 0, _firedAt = -1, _flinchesUntil = 0;
};
