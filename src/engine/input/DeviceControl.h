#pragma once
#include "engine/input/InputDevice.h"
#include <string_view>

// One thing on a device that can be pressed, or moved in one direction. Its value is never negative: what goes both
// ways, like a stick, has a control for each way.
struct DeviceControl {
    DeviceKind device = DeviceKind::Keyboard;
    size_t index = 0;

    bool operator==(const DeviceControl&) const = default;

    // What a path in a data file names: a single control ("<Keyboard>/e", "<Gamepad>/leftStick/up"), the two ways of
    // an axis, negative first ("<Mouse>/scroll/y"), or up, down, left and right ("<Gamepad>/leftStick"). Empty when
    // there is no such thing.
    static std::vector<DeviceControl> Find(std::string_view path);
    // For people, who see it in prompts: "E", "Left Shift", "LB".
    static std::string Label(std::string_view path);
    static size_t CountOn(DeviceKind device);
};

// Where the controls of a mouse and a gamepad lie; those of the keyboard have the numbers of their keys. Four in a row
// are the ways up, down, left and right.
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
