#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

class IK;
class Player;

// Walks a figure's feet. Each stands where it is until the body has moved on, then steps to the ground ahead; who runs has
// both in the air at times. Without ground they hang from the hips, and kick in water. The legs reach for them. All this
// is worked out from what is seen of the player, so that nothing of it is ever sent.
class PlayerLegs : public Component {
    COMPONENT(PlayerLegs, Component)
public:
    static constexpr int LateOrder = 30; // the hips have their place

    void Reset() { _isNew = true; } // puts both feet down at once
    // How far the steps lower the body now, 0 to 1.
    float BodyBobDownPercent() const;
    // How far a foot is before the player, in metres: arms swing against it.
    float FootAhead(bool right) const;

protected:
    void OnEnable() override { Reset(); }
    void OnLateFrame() override;

private:
    struct Foot {
        float side = 1;                      // of x: the right one's
        Vec3 position, lastStepPos, nextPos; // in the boat's space while on it
        Vec3 groundNormal = Vec3::Up;        // there
        bool hasGround = false;              // within reach
        bool hangs = false;
        float step = 1; // how far it is in one; 1 stands
    };
    // Rises from a slow walk to a sprint.
    struct Gait {
        RECORD(Gait)
        float Ahead = 0.1f,
              Planted = 0.2f; // seconds that a foot is on the ground before and in all, at that speed
        float StepSpeed = 3;  // steps a second
        float Overlap = 1;    // of one foot's step, before the other may begin its own
        float Height = 0.1f;
    };

    void FollowBoat();
    Vec3 ToStoragePosition(Vec3 world) const;
    Vec3 ToWorldPosition(Vec3 stored) const;

    float Pace() const; // 0 at a slow walk, 1 at a sprint
    void ChooseGait();
    void Stand();
    void Probe(Foot& foot) const;
    void Walk(Foot& foot, const Foot& other);
    bool WantsToStep(const Foot& foot, const Foot& other) const;
    void AnimateStep(Foot& foot);
    void PlayStep(const Foot& foot) const;
    void Fall();
    void Land();
    void Hang(Foot& foot);
    Vec3 HangingPos(const Foot& foot) const;
    void Place(const Foot& foot, IK& leg);

    // ---- Template; metres and seconds
    Ref<Player> _player;
    Ref<IK> _rightLeg, _leftLeg;
    float _spaceBetweenFeet = 0.1f;
    float _minStepDist = 0.14f;
    float _maxLegLengthAllowed = 1.2f; // from the hips to what a foot may stand on
    Gait _walk, _sprint;
    float _walkVel = 1, _sprintVel = 7; // where these hold
    Curve _stepHeightCurve, _stepMoveCurve = Curve::EaseInOut(0, 0, 1, 1);
    float _landingStepSpeed = 8, _jumpLerpSpeed = 12;
    Vec3 _leadingJumpFoot{0.11f, -0.5f, 0.22f},
        _otherJumpFoot{0.1f, -0.66f, -0.2f}; // from the hips, the right one's
    Vec3 _kickStretched{0.1f, -0.78f, -0.02f}, _kickDrawnIn{0.26f, -0.5f, 0.16f}; // in water
    float _pointedFoot = 50; // degrees, in the middle of a step
    float _footRotSpeed = 20;

    // ---- State
    Foot _right, _left{.side = -1};
    Gait _gait;
    Ref<Object> _positionSpace;
    bool _rightLeads = true;
    bool _isJumping = false, _isLanding = false, _isNew = true;
    double _timeOfLastGrounded = 0;
};
