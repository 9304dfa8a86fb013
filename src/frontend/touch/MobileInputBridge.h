#pragma once
#include "engine/core/World.h"
#include "engine/input/InputDevice.h"
#include "engine/scene/Component.h"

// What buttons on the screen do.
ENUM(MobileInputButton, Primary, Secondary, Jump, Interact, Drop, Inspect, ReelIn, UseHold, Aim, Reload)

// The controls on the screen move a gamepad that doesn't exist, and the game's actions listen to it as to any other. Real
// gamepads are heard beside it. While a bridge is there, keys only act through the buttons that they press
// (DesktopTouch.h), apart from actions that no button has.
class MobileInputBridge : public Component {
    COMPONENT(MobileInputBridge, Component)
public:
    static inline Static<Ref<MobileInputBridge>> Instance; // the newest one

    void SetMove(Vec2 direction);
    void SetButton(MobileInputButton input, bool pressed);

    // Nothing is pressed any more.
    void ResetTouchState();

protected:
    void OnCreate() override;
    void OnDisable() override { ResetTouchState(); }
    void OnDestroy() override;
    void OnFrame() override;

private:
    void Send(const GamepadState& state);
    void Jump(bool pressed);

    Ref<Object> _sprintButton;

    Ref<InputDevice> _gamepad;
    GamepadState _state;
    bool _jumpHeld = false;
};
