#pragma once
#include "engine/scene/Component.h"

class CanvasGroup;
class VitalBar;

// The player's health and fullness; poison and fire while they last; the air of swimmers, with words that tell them how
// to stay above water.
class VitalsUI : public Component {
    COMPONENT(VitalsUI, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<VitalBar> _health, _fullness, _air, _poison, _fire;
    Ref<CanvasGroup> _hungerWarning;
    bool _isAfloat = false;
    int _shownHealth = -1, _shownMax = -1, _shownFullness = -1; // in the texts
};
