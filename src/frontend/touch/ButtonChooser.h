#pragma once
#include "engine/scene/Component.h"

class Control;

// Lets a gamepad press all buttons that lie over the play, also those that it has no control for: one press moves the
// focus to them, and the stick moves it on. Until the player goes back, the gamepad does nothing else.
class ButtonChooser : public Component {
    COMPONENT(ButtonChooser, Component)
protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override { Choose(false); }

private:
    void Choose(bool on);

    Ref<Control> _first; // has the focus at first, unless the thing in view offers something else to do
    Ref<Object> _hint;   // shown to players with a gamepad
    bool _isTalking = false;
};
