#pragma once
#include "engine/input/InputActions.h"

// How texts show the keys and buttons of the player's actions: as small pictures in the text, or by name.
class SpriteManager {
public:
    enum class ControllerType : uint8_t { Controller, Xbox, Playstation };

    // All bindings of the scheme: "[Space] | [W/S/A/D]".
    static std::string GetKeyboardBindingDisplay(const InputAction& input, std::string_view scheme);
    static std::string GetKeyboardMouseBindingDisplay(const InputBinding& binding);

    // Returns false, and an empty name, for a control without a picture or word.
    static bool KeyboardMouseInputToSpriteName(std::string_view path, std::string& name);
    static bool ControllerInputToSpriteName(std::string_view path, ControllerType controller,
                                            std::string& name);

    // The name of a part of a binding, like "up" or "negative".
    static std::string GetDirectionName(std::string_view direction);
};
