#pragma once
#include "engine/core/World.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class BoatHull;
class BoatMotor;
class BoatWake;

// A boat to be looked at, on this peer alone: while the credits are shown it sails away with a camera that follows it, and
// turns off when that stays behind. Stands in the scene "Game".
class SelfDrivingBoat : public Component {
    COMPONENT(SelfDrivingBoat, Component)
public:
    static inline Static<Ref<SelfDrivingBoat>> Instance;
    static bool IsDriving() { return Instance && Instance->_isDriving; }

    void ToggleBoat(bool to); // always from the same place
    void ToggleCamFollowBoat(bool to) { _camFollowBoat = to; }

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnFrame() override;

private:
    void MoveCamera(float posShare, float rotShare);

    // ---- Template
    Ref<BoatHull> _hull;
    Ref<BoatMotor> _motor;
    Ref<BoatWake> _wake;
    Ref<Object> _cam;
    float _startVel = 6, _turnSmoothing = 1.5f;
    // Where the camera is and looks, in the space of the boat, and its height over the sea.
    Vec3 _defaultCamPos{6.5f, 0, 8.5f}, _defaultLookAt{0, 1, 0};
    float _defaultHeight = 2.6f;
    float _camSpeed = 5, _camAngSpeed = 8; // of the way, a second
    float _camPosRetardation = 0.2f,
          _camRotRetardation = 0.5f; // what these lose each second when it stays behind
    Curve _volumeOnEnable = Curve::EaseInOut(0, 0, 1, 1);
    float _volumeOnEnableDuration = 1;

    // ---- State
    bool _isDriving = false, _camFollowBoat = false;
    float _camFollowBoatPosMultiplier = 1, _camFollowBoatRotMultiplier = 1;
    float _curSteerDirMulti = 0, _steerVelocity = 0;
    Vec3 _startPos;
    Quat _startRot;
    double _timeStarted = 0;
};
