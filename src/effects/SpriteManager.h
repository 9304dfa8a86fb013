#pragma once
#include "engine/input/InputActions.h"

// How texts show the controls that the player's actions listen to: as pictures in the text, or by their names.
class SpriteManager {
public:
    enum class ControllerType : uint8_t { Controller, Xbox, Playstation };

    // All bindings of the scheme: "[Space] | [W/S/A/D]".
    static std::string GetKeyboardBindingDisplay(const InputAction& input, std::string_view scheme);
    static std::string GetKeyboardMouseBindingDisplay(const InputBinding& binding);

    // False, and no name, for a control that has no picture or word of its own.
    static bool KeyboardMouseInputToSpriteName(std::string_view path, std::string& name);
    static bool ControllerInputToSpriteName(std::string_view path, ControllerType controller,
                                            std::string& name);

    // Of a part of a binding, like "up" or "negative".
    static std::string GetDirectionName(std::string_view direction);
};
