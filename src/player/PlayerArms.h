#pragma once
#include "engine/math/Vector.h"
#include "engine/scene/Component.h"
#include "player/Fingers.h"
#include "player/SwimStroke.h"

class IK;
class Player;

// Moves the arms of a figure: hands hold what the player holds. Free hands swing opposite to the legs, balance in the
// air and pull through water.
class PlayerArms : public Component {
    COMPONENT(PlayerArms, Component)
public:
    static constexpr int LateOrder = 40; // after the feet have moved

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    struct Side {
        bool isRight;
        Vec3 freePos{}; // where the hand would be if it were empty
        Fingers fingers{};
    };

    Vec3 FreeHandPos(bool right) const;
    Vec3 WayIntoReach() const;
    void Move(Side& side, IK& arm, Vec3 wayIntoReach);

    // ---- Template; metres from the middle between the shoulders, for the right hand
    Ref<Player> _player;
    Ref<Object> _chest;
    float _shoulderHeight = 0.2f; // above the joint of the chest
    Ref<IK> _ikRight, _ikLeft;
    Vec3 _standing{0.26f, -0.46f, 0.04f}, _running{0.21f, -0.3f, 0.16f}, _falling{0.5f, -0.1f, 0.12f};
    float _runningVel = 5;
    float _swing = 0.45f; // share of the way of the foot on that side, in the opposite direction
    SwimStroke _swimStroke{{0.08f, 0.46f, 0.04f}, {0.16f, -0.12f, 0.2f}, 0.2f}; // along the body
    float _reach = 0.47f, _leastReach = 0.26f; // of an arm whose hand holds something
    float _speed = 16;                         // share of the way to the target in a second

    Side _right{true}, _left{false};
};
