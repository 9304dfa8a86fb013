#pragma once
#include "engine/input/InputDevice.h"
#include <string_view>

// One part of a device that can be pressed, or moved in one direction. Its value is never negative: a stick, which
// moves both ways along each axis, has a control for each way.
struct DeviceControl {
    DeviceKind device = DeviceKind::Keyboard;
    size_t index = 0;

    bool operator==(const DeviceControl&) const = default;

    // The controls that a path in a data file names: a single one ("<Keyboard>/e", "<Gamepad>/leftStick/up"), the two
    // ways of an axis, negative first ("<Mouse>/scroll/y"), or up, down, left and right ("<Gamepad>/leftStick"). Empty
    // when the path is wrong.
    static std::vector<DeviceControl> Find(std::string_view path);
    // The control's name in prompts for the player: "E", "Left Shift", "LB".
    static std::string Label(std::string_view path);
    static std::string_view LabelOnGamepad(size_t control);
    static size_t CountOn(DeviceKind device);
};

// The indices of a mouse's and a gamepad's controls; a keyboard's are the numbers of its keys. A stick, the wheel and
// the mouse's motion have four in a row: up, down, left and right.
struct MouseControl {
    enum : size_t {
        LeftButton,
        MiddleButton,
        RightButton,
        BackButton,
        ForwardButton,
        Scroll,
        Motion = Scroll + 4
    };
};
struct GamepadControl {
    enum : size_t {
        Buttons,
        LeftTrigger = 15,
        RightTrigger,
        LeftStick,
        RightStick = LeftStick + 4,
        Count = RightStick + 4
    };
};
