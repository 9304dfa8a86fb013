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
    void SetUsable(bool usable);          // else it is pale, but can still be pressed
    bool IsUse() const { return _isUse; } // see PromptAction
    bool IsDrop() const { return _isDrop; }

private:
    Ref<Picture> _icon;
    Ref<Label> _label, _price;
    bool _isUse = false, _isDrop = false;
};
