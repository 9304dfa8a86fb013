#include "engine/input/DeviceControl.h"
#include "engine/input/Key.h"
#include "engine/input/SdlInput.h"
#include <cctype>
#include <span>

static constexpr std::string_view MouseNames[] = {
    "leftButton",  "middleButton", "rightButton", "backButton", "forwardButton", "scroll/up",  "scroll/down",
    "scroll/left", "scroll/right", "delta/up",    "delta/down", "delta/left",    "delta/right"};
static constexpr std::string_view GamepadNames[] = {
    "buttonSouth",     "buttonEast",    "buttonWest",      "buttonNorth",
    "select",          "home",          "start",           "leftStickPress",
    "rightStickPress", "leftShoulder",  "rightShoulder",   "dpad/up",
    "dpad/down",       "dpad/left",     "dpad/right",      "leftTrigger",
    "rightTrigger",    "leftStick/up",  "leftStick/down",  "leftStick/left",
    "leftStick/right", "rightStick/up", "rightStick/down", "rightStick/left",
    "rightStick/right"};

static constexpr std::string_view GamepadLabels[] = {
    "A", "B", "X",  "Y",  "View", "Home", "Menu", "L3", "R3", "LB", "RB", "↑", "↓",
    "←", "→", "LT", "RT", "L↑",   "L↓",   "L←",   "L→", "R↑", "R↓", "R←", "R→"};
static_assert(std::size(GamepadLabels) == std::size(GamepadNames));

static std::span<const std::string_view> Names(DeviceKind device) {
    switch (device) {
    case DeviceKind::Keyboard:
        return Key::Names;
    case DeviceKind::Mouse:
        return MouseNames;
    default:
        return GamepadNames;
    }
}

size_t DeviceControl::CountOn(DeviceKind device) { return Names(device).size(); }

// Removes the device, like "<Mouse>/", from the beginning of the path.
static bool TakeDevice(std::string_view& path, DeviceKind& device) {
    static constexpr std::string_view prefixes[] = {"<Keyboard>/", "<Mouse>/", "<Gamepad>/"};
    for (int i = 0; i < 3; i++) {
        if (!path.starts_with(prefixes[i])) continue;
        path.remove_prefix(prefixes[i].size());
        device = static_cast<DeviceKind>(i);
        return !path.empty();
    }
    return false;
}

std::vector<DeviceControl> DeviceControl::Find(std::string_view path) {
    DeviceKind device;
    if (!TakeDevice(path, device)) return {};
    auto names = Names(device);
    auto find = [&](const std::string& name) {
        return static_cast<size_t>(std::find(names.begin(), names.end(), name) - names.begin());
    };
    std::string name(path);
    if (size_t index = find(name); index < names.size()) return {{device, index}};
    if (size_t up = find(name + "/up"); up < names.size())
        return {{device, up}, {device, up + 1}, {device, up + 2}, {device, up + 3}};
    bool isX = name.ends_with("/x");
    if (!isX && !name.ends_with("/y")) return {};
    size_t up = find(name.substr(0, name.size() - 1) + "up");
    if (up == names.size()) return {};
    return isX ? std::vector<DeviceControl>{{device, up + 2}, {device, up + 3}}
               : std::vector<DeviceControl>{{device, up + 1}, {device, up}};
}

std::string_view DeviceControl::LabelOnGamepad(size_t control) { return GamepadLabels[control]; }

std::string DeviceControl::Label(std::string_view path) {
    DeviceKind device;
    if (!TakeDevice(path, device)) return std::string(path);
    auto button = std::ranges::find(GamepadNames, path);
    if (device == DeviceKind::Gamepad && button != std::end(GamepadNames))
        return std::string(LabelOnGamepad(button - GamepadNames));
    std::string label = device == DeviceKind::Keyboard ? SdlInput::KeyLabel(Key::Find(path)) : "";
    if (!label.empty()) return label;
    for (char c : path) {
        if (c == '/') {
            label += ' ';
            continue;
        }
        bool startsWord = label.empty() || label.back() == ' ';
        if (std::isupper(static_cast<unsigned char>(c))) label += ' ';
        label += startsWord ? static_cast<char>(std::toupper(static_cast<unsigned char>(c))) : c;
    }
    return label;
}
