#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include <cstdint>
#include <string>
#include <vector>

enum class DeviceKind : uint8_t { Keyboard, Mouse, Gamepad };

// What the player plays with.
enum class InputStyle : uint8_t { Touch, Keys, Gamepad };

// Something with controls: the keyboard, the mouse, or one of any number of gamepads.
class InputDevice final : public Tracked {
public:
    InputDevice(DeviceKind kind, std::string name, bool isVirtual);

    const DeviceKind kind;
    const std::string name;
    const bool isVirtual; // a gamepad made by code

    bool IsGamepad() const { return kind == DeviceKind::Gamepad; }
    // How far a control is pressed or moved, 0..1; see DeviceControl.h.
    float Value(size_t control) const { return _values[control]; }

private:
    friend class RawInput;
    std::vector<float> _values;
};

enum class GamepadButton : uint8_t {
    South,
    East,
    West,
    North,
    Select,
    Home,
    Start,
    LeftStick,
    RightStick,
    LeftShoulder,
    RightShoulder,
    DpadUp,
    DpadDown,
    DpadLeft,
    DpadRight
};

// All controls of a gamepad at one moment. Sticks point right and up.
struct GamepadState {
    uint32_t buttons = 0; // one bit each
    Vec2 leftStick, rightStick;
    float leftTrigger = 0, rightTrigger = 0;

    void Set(GamepadButton button, bool pressed) {
        uint32_t bit = 1u << static_cast<int>(button);
        buttons = pressed ? buttons | bit : buttons & ~bit;
    }
    bool operator==(const GamepadState&) const = default;
};
