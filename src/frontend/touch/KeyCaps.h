#pragma once
#include "engine/data/Record.h"
#include "engine/scene/Component.h"
#include <optional>

class Label;

// Shows, on each button below its object, the key or the gamepad's control that presses the button.
class KeyCaps : public Component {
    COMPONENT(KeyCaps, Component)
public:
    // An action that keys and gamepads trigger directly, without the button on the screen.
    struct OwnAction {
        RECORD(OwnAction)
        std::string Button, Action;
        std::string
            AtWheel; // what does it on a gamepad at the boat's wheel, if the action's control drives there
    };

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    struct Cap {
        Ref<Object> button, cap;
        Ref<Label> label;
        const std::string* key = nullptr; // the label of the key that presses the button
    };
    struct Key {
        bool isGamepads;
        std::optional<bool> atWheel; // null: acts the same everywhere
        std::string label;
        std::vector<size_t> caps; // the key presses the first of these buttons that is shown
    };
    // `buttons`: the most important one first.
    void AddKey(bool isGamepads, std::string label, const std::vector<std::string>& buttons,
                std::optional<bool> atWheel = {});

    std::vector<OwnAction> _actions;
    std::vector<Cap> _caps;
    std::vector<Key> _keys;
};
