#include "frontend/touch/KeyCaps.h"
#include "boat/Boat.h"
#include "effects/SpriteManager.h"
#include "engine/core/Format.h"
#include "engine/input/DesktopTouch.h"
#include "engine/input/InputActions.h"
#include "engine/input/RawInput.h"
#include "engine/ui/Label.h"

FIELDS(KeyCaps::OwnAction, Button, Action, AtWheel)
FIELDS(KeyCaps, _actions)

static std::string LabelOf(const std::string& control) {
    std::string picture;
    if (SpriteManager::KeyboardMouseInputToSpriteName(control, picture))
        return "<color=white>" + picture + "</color>";
    return EscapeMarkup(DeviceControl::Label(control));
}

static bool IsFinger(const InputBinding& binding) {
    return std::ranges::any_of(DesktopTouch::Keys(),
                               [&](const FingerKey& key) { return key.Key == binding.paths[0]; });
}

void KeyCaps::OnStart() {
    for (Object* button : object.Children())
        if (Object* cap = button->Find("Key"))
            _caps.push_back({button, cap, cap->GetInChildren<Label>(true)});
    for (const FingerKey& key : DesktopTouch::Keys())
        AddKey(key.Key.starts_with("<Gamepad>"), LabelOf(key.Key), key.Buttons);
    for (const OwnAction& own : _actions) {
        for (const InputBinding& binding : InputActions::Get(own.Action).Bindings()) {
            bool isGamepads = binding.Device() == DeviceKind::Gamepad;
            std::optional<bool> atWheel;
            if (isGamepads && !own.AtWheel.empty()) atWheel = false;
            if (isGamepads || !IsFinger(binding))
                AddKey(isGamepads, EscapeMarkup(binding.Label()), {own.Button}, atWheel);
        }
        if (!own.AtWheel.empty()) AddKey(true, LabelOf(own.AtWheel), {own.Button}, true);
    }
}

void KeyCaps::AddKey(bool isGamepads, std::string label, const std::vector<std::string>& buttons,
                     std::optional<bool> atWheel) {
    Key& added = _keys.emplace_back(Key{isGamepads, atWheel, std::move(label)});
    for (const std::string& name : buttons)
        for (size_t i = 0; i < _caps.size(); i++)
            if (_caps[i].button->Name() == name) added.caps.push_back(i);
}

void KeyCaps::OnFrame() {
    for (Cap& cap : _caps) cap.key = nullptr;
    bool usesGamepad = RawInput::UsesGamepad(), isDriving = Boat::IsDrivingLocally();
    if (usesGamepad || DesktopTouch::IsHoldingMouse()) {
        for (const Key& key : _keys) {
            if (key.isGamepads != usesGamepad || key.atWheel.value_or(isDriving) != isDriving) continue;
            auto pressed = std::find_if(key.caps.begin(), key.caps.end(),
                                        [&](size_t i) { return _caps[i].button->IsActive(); });
            if (pressed != key.caps.end() && !_caps[*pressed].key) _caps[*pressed].key = &key.label;
        }
    }
    for (Cap& cap : _caps) {
        if (cap.key) cap.label->SetText(*cap.key);
        cap.cap->SetActive(cap.key);
    }
}
