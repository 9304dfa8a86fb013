#pragma once
#include "engine/animation/Spring6.h"
#include "engine/scene/Component.h"
#include <array>

class Player;

// Gives a figure weight: the body leans into its way, ducks, sinks a little with each step and turns after the head,
// which looks where the player looks. Legs and arms start from the hips, which this class moves.
class PlayerBody : public Component {
    COMPONENT(PlayerBody, Component)
public:
    static constexpr int LateOrder = 20; // after the items that others hold have been placed

    Object* LowerBody() const { return _lowerBody; } // the hips, parent of all other parts
    Object* Head() const { return _head; }
    // Progress of a swimming stroke, 0..1: stretched at 0, drawn in at 0.5.
    float Stroke() const { return _stroke; }

    // The next frame shows the wanted pose at once, as after a teleport.
    void Reset() { _isNew = true; }

protected:
    void OnCreate() override;
    void OnEnable() override { Reset(); }
    void OnLateFrame() override;

private:
    Quat Bend() const;
    Vec3 Shift() const;
    void TurnHead(bool atOnce);

    // ---- Template; degrees, metres; speeds are shares of the way in a second
    Ref<Player> _player;
    Ref<Object> _lowerBody, _head;
    std::array<Ref<Object>, 2> _eyes;
    float _bendAmount = 2.5f; // for each m/s
    float _bendSpeed = 8;
    float _bodyBobAmount = 0.05f, _bodyBobSpeed = 14;
    float _breathSize = 3;                             // compared to that of tools in the hand
    float _bodyTurnSpeed = 160, _bodyTurnDamping = 22; // of the spring
    float _headSpeed = 500, _headDamping = 40;
    float _steepestLook = 50; // of the head; the eyes turn the rest
    // Standing and walking. Relative to the middle of the player, which moves down too.
    Vec2 _crouchBend{38, 56};
    Vec3 _crouchShift{0, 0.16f, -0.16f}, _crouchWalkShift{0, 0.3f, -0.24f};
    float _fullCrouchSpeed = 1.5f;
    Vec2 _swimBend{20, 68}; // in place and at full speed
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
