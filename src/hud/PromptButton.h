#pragma once
#include "engine/scene/Component.h"

class Label;
class Picture;
struct PromptAction;

// The button for one of the possible actions.
class PromptButton : public Component {
    COMPONENT(PromptButton, Component)
public:
    void Show(const PromptAction& action);
    void SetUsable(bool usable);            // else it is pale, but can still be pressed
    bool IsDrop() const { return _isDrop; } // see PromptAction

private:
    Ref<Picture> _icon;
    Ref<Label> _label, _price;
    bool _isDrop = false;
};
