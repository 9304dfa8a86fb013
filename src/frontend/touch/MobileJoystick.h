#pragma once
#include "GameFramework/UI/Joystick.h"

// Walks.
class MobileJoystick : public GameFramework::Joystick {
    COMPONENT(MobileJoystick, Joystick)
public:
    bool LocalInputOnly = false; // moves nothing in the game; for screens that read its value

protected:
    void OnCreate() override;
};
