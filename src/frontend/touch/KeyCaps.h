#pragma once
#include "engine/scene/Component.h"

class Label;

// Shows on each button below its object which key or mouse button presses it now, to who plays with these.
class KeyCaps : public Component {
    COMPONENT(KeyCaps, Component)
protected:
    void OnStart() override;
    void OnFrame() override;

private:
    struct Cap {
        Ref<Object> button, cap;
        Ref<Label> label;
        const std::string* key = nullptr; // that presses it
    };
    struct Key {
        std::string label;
        std::vector<size_t> caps; // the first one that shows is pressed
    };
    std::vector<Cap> _caps;
    std::vector<Key> _keys;
};
