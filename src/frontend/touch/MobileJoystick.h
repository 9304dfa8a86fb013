#pragma once
#include "GameFramework/UI/Joystick.h"

// The stick that moves the player.
class MobileJoystick : public GameFramework::Joystick {
    COMPONENT(MobileJoystick, Joystick)
public:
    bool LocalInputOnly = false; // the stick doesn't move the player; a screen reads its value instead

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void MovePlayer();
};
