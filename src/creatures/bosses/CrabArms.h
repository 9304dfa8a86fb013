#pragma once
#include "engine/net/NetComponent.h"

class IK;
class Player;
class Spidercrab;

// The spider crab's claws. They strike in turn at a player within their reach; once a strike has begun, it always
// hurts. While the crab is stunned, the claws hang down.
class CrabArms : public NetComponent {
    COMPONENT(CrabArms, NetComponent)
public:
    static constexpr int LateOrder = 30; // before IK moves the arms

protected:
    void OnStart() override;
    void OnStep() override;
    void OnLateFrame() override;

private:
    struct Arm {
        float side = 1; // 1 for the right arm, -1 for the left one
        Ref<IK> ik;
        Ref<Object> finger;
        Vec3 aim;          // the point in the world that the claw points at
        float opening = 0; // of the claw, in degrees
        bool isStriking = false;
    };

    bool MayAttack() const;
    Player* FindPlayerInReach() const;
    Routine AttackTarget(Ref<Player> player, bool right);
    void Snip(Arm& arm);
    void Rest(Arm& arm) const;
    Vec3 InWorld(const Arm& arm, Vec3 rightOnes) const;

    ObserverCall<Ref<Player>, bool> ObserverAttackTarget{this, 0, &CrabArms::ReceiveAttackTarget};
    void ReceiveAttackTarget(Ref<Player> player, bool right) { AttackTarget(player, right); }

    // ---- Template; metres and seconds. Places are those of the right claw, in the crab's space.
    Vec3 _restingPos{0.75f, 0.1f, 1.35f}, _stunnedPos{0.75f, -0.25f, 1};
    float _idleArmForce = 5;
    float _stunRecoveryTime = 0.5f;
    float _reach = 3, _clawLength = 0.7f;
    float _attackMoveTime = 0.2f;
    Vec2 _attackDelay{0.2f, 0.3f}; // seconds between two strikes
    int _damage = 15;
    float _snipRot = 34, _snipTime = 0.1f;

    // ---- State
    Ref<Spidercrab> _spiderCrab;
    Arm _right, _left{.side = -1};
    bool _curArmRight = false; // the arm that struck last
    double _nextAttack = 0;
};
