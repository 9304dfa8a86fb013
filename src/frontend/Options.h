#pragma once
#include "engine/platform/Window.h"
#include <string_view>
#include <vector>

// What the player can set. Each option acts as soon as it is changed. The preferences keep most of them, which act again
// when the game starts. The table in the source file lists them all; OptionRows.h shows them.
//     Options::Set("FOV", 90);
class Options {
public:
    static float Get(std::string_view name);
    // Takes the nearest possible value.
    static void Set(std::string_view name, float value);
    // Empty for options that are a number.
    static const std::vector<float>& Choices(std::string_view name);

    static std::string NameOf(Window::Resolution resolution);

    static void SetMicrophone(const std::string& device);

    static void ApplyAll();
};
