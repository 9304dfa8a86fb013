#pragma once
#include "engine/scene/Component.h"

class Control;

// The harbor with its signs. Shows only the signs that can be used now.
class StaticMainMenuView : public Component {
    COMPONENT(StaticMainMenuView, Component)
protected:
    void OnCreate() override { Refresh(); }
    void OnLateFrame() override { Refresh(); }

private:
    void Refresh();

    Ref<Object> _root, _shade;
    Ref<Object> _saveSelection;       // the panel with the worlds
    std::vector<Ref<Control>> _start; // signs that lead into a game
    std::vector<Ref<Control>> _settings;
};
