#include "frontend/touch/MobileJoystick.h"
#include "frontend/touch/MobileInputBridge.h"

FIELDS(MobileJoystick, LocalInputOnly)

void MobileJoystick::OnCreate() {
    Joystick::OnCreate();
    onMove.Add(this, [this](Vec2 direction) {
        if (!LocalInputOnly && MobileInputBridge::Instance) MobileInputBridge::Instance->SetMove(direction);
    });
}
