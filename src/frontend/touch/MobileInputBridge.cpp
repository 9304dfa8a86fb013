#include "frontend/touch/MobileInputBridge.h"
#include "boat/Boat.h"
#include "engine/input/InputActions.h"
#include "engine/input/RawInput.h"
#include "frontend/touch/MobileActionButton.h"
#include "player/Player.h"
#include "player/PlayerMovement.h"

FIELDS(MobileInputBridge, _sprintButton)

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

void MobileInputBridge::OnFrame() {
    MobileActionButton::RefreshFishingButtons();
    if (bool walks = !Boat::IsDrivingLocally(); _sprintButton->IsSwitchedOn() != walks)
        _sprintButton->SetActive(walks);
}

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

void MobileInputBridge::SetButton(MobileInputButton input, bool pressed) {
    GamepadState state = _state;
    float pull = pressed ? 1 : 0;
    switch (input) {
    case MobileInputButton::Primary:
    case MobileInputButton::ReelIn:
    case MobileInputButton::UseHold:
        state.rightTrigger = pull;
        break;
    case MobileInputButton::Secondary:
    case MobileInputButton::Aim:
        state.leftTrigger = pull;
        break;
    case MobileInputButton::Interact:
        state.Set(GamepadButton::West, pressed);
        break;
    case MobileInputButton::Drop:
        state.Set(GamepadButton::North, pressed);
        break;
    case MobileInputButton::Inspect:
        state.Set(GamepadButton::DpadUp, pressed);
        break;
    case MobileInputButton::Reload:
        state.Set(GamepadButton::RightStick, pressed);
        break;
    case MobileInputButton::Jump:
        return Jump(pressed);
    }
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
