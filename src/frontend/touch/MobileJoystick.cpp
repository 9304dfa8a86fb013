#include "frontend/touch/MobileJoystick.h"
#include "frontend/touch/MobileInputBridge.h"

FIELDS(MobileJoystick, LocalInputOnly)

void MobileJoystick::OnCreate() {
    Joystick::OnCreate();
    onDown.Add(this, &MobileJoystick::MovePlayer); // held keys don't count any more
    onMove.Add(this, [this](Vec2) { MovePlayer(); });
    onMoveEnd.Add(this, &MobileJoystick::MovePlayer);
}

void MobileJoystick::OnDisable() {
    Joystick::OnDisable();
    MovePlayer();
}

void MobileJoystick::MovePlayer() {
    if (!LocalInputOnly && MobileInputBridge::Instance) MobileInputBridge::Instance->SetMove(Value());
}
