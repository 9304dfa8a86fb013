#pragma once
#include "engine/animation/Spring6.h"
#include "engine/math/Curve.h"
#include "engine/math/Pose.h"
#include "engine/net/NetComponent.h"

class Player;
class Tool;

// Holds a player's tool before the eyes and gives it weight: it lags behind turns, bobs with the steps, leans into them,
// floats in a fall, breathes, and is kicked. Only the owner's peer works that out; others are told the pose and see it at
// the figure's eyes.
//
// All poses are in the view's space: positions in metres, rotations as Euler angles. Each tool says how much of everything
// it does.
class PlayerToolMovement : public NetComponent {
    COMPONENT(PlayerToolMovement, NetComponent)
public:
    static constexpr int LateOrder = 5; // the view stands, and hands haven't reached for it yet

    // The tool itself tells when it comes and goes.
    void SetTool(Tool* tool);
    void ClearTool(const Tool* tool);
    const Ref<Tool>& CurrentTool() const { return _tool; }
    void SpawnFromInventory(); // it is drawn, not picked up

    // ---- What tools add to it, while this peer's player has them
    void SetAimPos(Vec3 position) { _aimPos = position; }
    // A shot turns it, to the right and up, and kicks it in the hand, where springs hold it.
    void Recoil(Vec2 recoil);
    void AddPosToRecoilRig(Vec3 metres) { _recoil.position += metres; }
    void AddRotToRecoilRig(Vec3 degrees) { _recoil.rotation = _recoil.rotation * Quat::Euler(degrees); }
    void SetRecoilSprings(Spring6::Drive position, Spring6::Drive rotation);
    void SetShakePos(Vec3 offset) { _shakePos = offset * _screenShakeMulti; } // of the whole view

    // ---- For throws: how it moves in the world, the view's own motion apart
    Vec3 FakeItemVel() const { return _fakeItemVel; }
    Vec3 FakeItemAngVel() const { return _fakeItemAngVel; }

    float CurBreatheAmount() const; // metres; also without a tool

    ObserverCall<Vec3, Quat> ObserverSetServerHeldToolPosRot{
        this, 0, &PlayerToolMovement::ReceivePose, {.skipOwner = true, .unreliable = true}};

protected:
    void OnLateFrame() override;
    void OnClientStart() override;
    void OnClientStop() override;

private:
    void Sway();
    void Bob();
    void Look();
    void GiveWay();
    void FollowOwner();
    void MeasureVelocity(const Pose& before);
    Pose Eyes() const;
    void Place();
    Pose RestPose() const;

    void TickUpdate();
    void ReceivePose(Vec3 position, Quat rotation);

    // ---- Template
    Ref<Player> _player;
    Vec3 _holdPos{0.2f, -0.2f, 0.42f};         // where tools are held
    Vec3 _thirdPersonOffset{0, -0.12f, 0.05f}; // added for those who see the figure
    float _swaySpring = 260, _swayDamper = 20; // with which it follows the hand
    float _breatheSpeed = 0.3f;                // breaths a second
    float _breatheAmount = 0.003f;
    float _bobMulti = 0.55f, _sprintBobMulti = 0.9f, _horizontalBobMulti = 1; // of the head's bob
    float _sprintBobTransitionSpeed = 9;
    float _tiltSpeed = 0.12f;
    float _lookReturnSpeed = 6; // of the way back to the view's middle, a second
    float _screenShakeMulti = 0.5f;
    float _equipSpeed = 0.35f;                              // seconds to draw it
    Curve _pickUpSpeedCurve = Curve::EaseInOut(0, 0, 1, 1); // of the way to the hand
    float _pickUpSpeed = 4;                                 // ways a second

    // ---- State
    Ref<Tool> _tool;
    float _holdPercent = 0; // 1 when it has got to the hand
    Pose _pickUp;           // where it lay, in the world
    float _equipTime = 0;   // seconds that are left of drawing it
    Pose _pose;             // of the tool, at the end of all motion

    // ---- State of the owner
    Spring6 _sway, _recoil;
    Vec3 _bobPos, _fallPos, _aimPos, _shakePos;
    Vec2 _lookRot;
    float _tiltRot = 0, _refTilt = 0;
    float _curAimMulti = 1, _curSprintPercent = 0;
    float _lackOfRoom = 0, _refLackOfRoom = 0; // metres before a wall
    Vec3 _fakeItemVel, _fakeItemAngVel;
    Pose _told;
    double _timeTold = 0;

    // ---- State of others
    Pose _received;
};
