#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

class Boat;
class RadarUI;
struct InputContext;

// A boat's steering wheel and throttle lever: on every peer they show what the driver does, on the driver's they take his
// sticks and keys. Clicks zoom the radar; a gamepad has the throttle there, and zooms with the stick.
class BoatHelm : public Component {
    COMPONENT(BoatHelm, Component)
public:
    // Of this peer's player, who drives from now on, or no longer.
    void ToggleInput(bool on);
    Vec2 LocalDriveInput() const; // steering and throttle; nothing while other things have the player's mind
    // Once a frame: what the driver does, as it is to be seen.
    Vec2 Follow(Vec2 input);

protected:
    void OnCreate() override;
    void OnDestroy() override { ToggleInput(false); }

private:
    void OnMove(const InputContext& input);
    void OnClick(const InputContext& input, bool isPrimary);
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
