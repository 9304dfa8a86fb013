#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

class Boat;
class RadarUI;
struct InputContext;

// A boat's steering wheel and throttle lever. On every peer they show what the driver does; on the driver's own peer
// this component also reads the input. The mouse's buttons zoom the radar; on a gamepad the triggers are the throttle,
// and the stick zooms.
class BoatHelm : public Component {
    COMPONENT(BoatHelm, Component)
public:
    // Called when this peer's player takes or leaves the wheel.
    void ToggleInput(bool on);
    Vec2 LocalDriveInput() const; // steering and throttle; zero while the player's input is blocked
    // Called in each frame. Moves wheel and lever, and returns the smoothed input.
    Vec2 Follow(Vec2 input);

protected:
    void OnCreate() override;
    void OnDestroy() override { ToggleInput(false); }

private:
    void OnMove(const InputContext& input);
    void OnTrigger(const InputContext& input, bool isPrimary);
    void Zoom(float way); // positive for closer
    void LetGo();
    void ChangeSkin(const InputContext& input);

    // ---- Template
    Ref<Object> _wheel, _lever;
    Ref<RadarUI> _radar;
    float _maxSteerAngle = 120, _maxThrottleAngle = 40;
    float _steerSmoothing = 0.15f;

    // ---- State
    Ref<Boat> _boat;
    Quat _wheelRest, _leverRest;
    Vec2 _curSmoothedInput, _smoothingVelocity;
    Vec2 _localDriveInput;
    bool _forwardHeld = false, _reverseHeld = false;
};
