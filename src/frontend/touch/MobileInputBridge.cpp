#include "frontend/touch/MobileInputBridge.h"
#include "engine/input/InputActions.h"
#include "engine/input/RawInput.h"
#include "frontend/touch/MobileActionButton.h"
#include "player/Player.h"
#include "player/PlayerMovement.h"

FIELDS(MobileInputBridge)

void MobileInputBridge::OnCreate() {
    Instance = this;
    _gamepad = RawInput::AddGamepad("Mobile Touch Gamepad");
    InputActions::SetAutoSwitch(false); // otherwise fingers and keys would switch away from the gamepad
    InputActions::SwitchScheme("Controller");
}

void MobileInputBridge::OnDestroy() {
    RawInput::RemoveGamepad(_gamepad);
    InputActions::SetAutoSwitch(true);
}

void MobileInputBridge::OnFrame() { MobileActionButton::RefreshFishingButtons(); }

// Each change is sent on its own, so even the shortest tap is both a press and a release.
void MobileInputBridge::Send(const GamepadState& state) {
    if (state == _state) return;
    _state = state;
    RawInput::SetGamepad(_gamepad, state);
}

void MobileInputBridge::SetMove(Vec2 direction) {
    GamepadState state = _state;
    state.leftStick = direction.SqrLength() > 1 ? direction.Normalized() : direction;
    Send(state);
}

DeviceControl MobileInputBridge::ControlOf(MobileInputButton input) {
    auto button = [](GamepadButton which) {
        return DeviceControl{DeviceKind::Gamepad, static_cast<size_t>(which)};
    };
    switch (input) {
    case MobileInputButton::Secondary:
    case MobileInputButton::Aim:
        return {DeviceKind::Gamepad, GamepadControl::LeftTrigger};
    case MobileInputButton::Jump:
        return button(GamepadButton::South);
    case MobileInputButton::Interact:
        return button(GamepadButton::West);
    case MobileInputButton::Drop:
        return button(GamepadButton::North);
    case MobileInputButton::Inspect:
        return button(GamepadButton::DpadUp);
    default:
        return {DeviceKind::Gamepad, GamepadControl::RightTrigger};
    }
}

void MobileInputBridge::SetButton(MobileInputButton input, bool pressed) {
    if (input == MobileInputButton::Jump) return Jump(pressed);
    GamepadState state = _state;
    size_t control = ControlOf(input).index;
    if (control == GamepadControl::RightTrigger)
        state.rightTrigger = pressed;
    else if (control == GamepadControl::LeftTrigger)
        state.leftTrigger = pressed;
    else
        state.Set(static_cast<GamepadButton>(control), pressed);
    Send(state);
}

void MobileInputBridge::Jump(bool pressed) {
    if (std::exchange(_jumpHeld, pressed) || !pressed) return;
    if (Player* player = *Player::LocalPlayer) player->Movement()->TryJumpFromInput();
}

void MobileInputBridge::ResetTouchState() {
    Send({});
    _jumpHeld = PlayerMovement::SprintEnabled = false;
}
