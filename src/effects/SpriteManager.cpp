#include "effects/SpriteManager.h"
#include "engine/core/Format.h"
#include "engine/text/Markup.h"
#include "texts/LocalizationManager.h"
#include <algorithm>

static std::string SpriteTag(std::string_view set, std::string_view sprite) {
    return Format("<sprite name=\"{}-{}\">", set, sprite);
}

// ---- Keyboard and mouse

std::string SpriteManager::GetKeyboardBindingDisplay(const InputAction& input, std::string_view scheme) {
    std::string displays;
    for (const InputBinding& binding : input.Bindings())
        if (binding.Scheme() == scheme)
            displays += (displays.empty() ? "" : " | ") + GetKeyboardMouseBindingDisplay(binding);
    return displays;
}

std::string SpriteManager::GetKeyboardMouseBindingDisplay(const InputBinding& binding) {
    std::string name;
    if (!binding.IsComposite() && KeyboardMouseInputToSpriteName(binding.paths[0], name)) return name;
    std::string label = EscapeMarkup(binding.Label());
    return binding.Device() == DeviceKind::Keyboard ? "[" + label + "]" : label;
}

bool SpriteManager::KeyboardMouseInputToSpriteName(std::string_view path, std::string& name) {
    static constexpr std::string_view Set = "Keyboard & Mouse-Light";
    name.clear();
    if (path == "<Mouse>/leftButton") name = SpriteTag(Set, "Mouse_Left_Key_Light");
    if (path == "<Mouse>/rightButton") name = SpriteTag(Set, "Mouse_Right_Key_Light");
    if (path == "<Mouse>/delta") name = SpriteTag(Set, "Mouse_Simple_Key_Light");
    if (path == "<Mouse>/scroll/up") name = LocalizationManager::ScrollUpLocalized();
    if (path == "<Mouse>/scroll/down") name = LocalizationManager::ScrollDownLocalized();
    if (path == "<Mouse>/scroll/y") name = LocalizationManager::ScrollLocalized();
    return !name.empty();
}

// ---- Gamepads

struct GamepadSprites {
    std::string_view control, xbox, playstation;
};
static constexpr GamepadSprites gamepadSprites[] = {
    {"buttonSouth", "A", "Cross"},
    {"buttonEast", "B", "Circle"},
    {"buttonWest", "X", "Square"},
    {"buttonNorth", "Y", "Triangle"},
    {"leftShoulder", "LB", "L1"},
    {"rightShoulder", "RB", "R1"},
    {"leftTrigger", "LT", "L2"},
    {"rightTrigger", "RT", "R2"},
    {"leftStick", "Left_Stick", "Left_Stick"},
    {"rightStick", "Right_Stick", "Right_Stick"},
    {"leftStickPress", "Left_Stick_Click", "Left_Stick_Click"},
    {"rightStickPress", "Right_Stick_Click", "Right_Stick_Click"},
    {"dpad/up", "Dpad_Up", "Dpad_Up"},
    {"dpad/down", "Dpad_Down", "Dpad_Down"},
    {"dpad/left", "Dpad_Left", "Dpad_Left"},
    {"dpad/right", "Dpad_Right", "Dpad_Right"},
    {"select", "View", "Share_Alt"},
};

bool SpriteManager::ControllerInputToSpriteName(std::string_view path, ControllerType controller,
                                                std::string& name) {
    static constexpr std::string_view Gamepad = "<Gamepad>/";
    name.clear();
    if (!path.starts_with(Gamepad)) return false;
    for (const GamepadSprites& sprites : gamepadSprites) {
        if (sprites.control != path.substr(Gamepad.size())) continue;
        name = controller == ControllerType::Playstation
                   ? SpriteTag("PS5", Format("PS5_{}", sprites.playstation))
                   : SpriteTag("Xbox Series", Format("XboxSeriesX_{}", sprites.xbox));
        return true;
    }
    return false;
}

// ---- Directions

std::string SpriteManager::GetDirectionName(std::string_view direction) {
    auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    for (std::string_view name : {"Up", "Left", "Right", "Down", "Negative", "Positive"})
        if (std::equal(name.begin(), name.end(), direction.begin(), direction.end(), isSame))
            return LocalizationManager::Text(name);
    return std::string(direction);
}
