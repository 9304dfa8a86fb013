#pragma once
#include "engine/core/World.h"
#include "engine/input/DeviceControl.h"
#include "engine/input/InputDevice.h"
#include "engine/scene/Component.h"

// What a button on the screen can do.
ENUM(MobileInputButton, Primary, Secondary, Jump, Interact, Drop, Inspect, ReelIn, UseHold, Aim)

// The controls on the screen act as a gamepad, so the game's actions need to know nothing of them. Real gamepads work
// as well. While a bridge exists, keys press the buttons on the screen (DesktopTouch.h); only actions without a button
// listen to keys directly.
class MobileInputBridge : public Component {
    COMPONENT(MobileInputBridge, Component)
public:
    static inline Static<Ref<MobileInputBridge>> Instance; // the newest one

    // The gamepad's control that the button stands for: what a gamepad has to press to do the same.
    static DeviceControl ControlOf(MobileInputButton input);

    void SetMove(Vec2 direction);
    void SetButton(MobileInputButton input, bool pressed);

    // Releases everything.
    void ResetTouchState();

protected:
    void OnCreate() override;
    void OnDisable() override { ResetTouchState(); }
    void OnDestroy() override;
    void OnFrame() override;

private:
    void Send(const GamepadState& state);
    void Jump(bool pressed);

    Ref<InputDevice> _gamepad;
    GamepadState _state;
    bool _jumpHeld = false;
};
