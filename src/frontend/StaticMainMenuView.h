#pragma once
#include "engine/scene/Component.h"

class Control;

// The harbor with its signs: shows and enables them as the state of the game allows.
class StaticMainMenuView : public Component {
    COMPONENT(StaticMainMenuView, Component)
protected:
    void OnCreate() override { Refresh(); }
    void OnLateFrame() override { Refresh(); }

private:
    void Refresh();

    Ref<Object> _root, _shade;
    Ref<Object> _saveSelection;       // the panel with the worlds
    std::vector<Ref<Control>> _start; // ways into a game
    std::vector<Ref<Control>> _settings;
};
