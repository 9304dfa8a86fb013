#pragma once
#include "engine/animation/Spring6.h"
#include "engine/scene/Component.h"
#include <array>

class Player;

// Gives a figure weight: it leans into its way, ducks, sinks a little with each step, turns after its head, and looks
// where its player does. Legs and arms hang on what it makes of the hips.
class PlayerBody : public Component {
    COMPONENT(PlayerBody, Component)
public:
    static constexpr int LateOrder = 20; // what others hold has its place

    Object* LowerBody() const { return _lowerBody; } // the hips, which carry everything else
    Object* Head() const { return _head; }
    // How far it is in a stroke as it swims: 0 stretched, half-way drawn in.
    float Stroke() const { return _stroke; }

    // At once into the pose that it has been on its way to, as after a teleport.
    void Reset() { _isNew = true; }

protected:
    void OnCreate() override;
    void OnEnable() override { Reset(); }
    void OnLateFrame() override;

private:
    Quat Bend() const;
    Vec3 Shift() const;
    void TurnHead(bool atOnce);

    // ---- Template; degrees, metres, and shares of the way a second
    Ref<Player> _player;
    Ref<Object> _lowerBody, _head;
    std::array<Ref<Object>, 2> _eyes;
    float _bendAmount = 2.5f; // for each m/s
    float _bendSpeed = 8;
    float _bodyBobAmount = 0.05f, _bodyBobSpeed = 14;
    float _breathSize = 3;                             // of what tools in the hand do
    float _bodyTurnSpeed = 160, _bodyTurnDamping = 22; // of springs
    float _headSpeed = 500, _headDamping = 40;
    float _steepestLook = 50; // of the head; the eyes do the rest
    // Squatting, and stooping on the way; the middle of the player, against which this is, comes down itself.
    Vec2 _crouchBend{38, 56};
    Vec3 _crouchShift{0, 0.16f, -0.16f}, _crouchWalkShift{0, 0.3f, -0.24f};
    float _fullCrouchSpeed = 1.5f;
    Vec2 _swimBend{20, 68}; // in place, and at full speed
    float _fullSwimSpeed = 2.5f;
    Vec2 _strokesASecond{0.5f, 0.9f};

    // ---- State
    Vec3 _origBodyPos;
    std::array<Quat, 2> _origEyeRots;
    Quat _bendRot;
    Spring6 _swayRot, _headRot;
    Vec3 _bendPos;
    float _bob = 0, _stroke = 0;
    bool _isNew = true;
};
