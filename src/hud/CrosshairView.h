#pragma once
#include "engine/scene/Component.h"

class Picture;

// Four bars around the middle of the view, while the player has something to attack with. They close in when the game
// helps to aim at something.
class CrosshairView : public Component {
    COMPONENT(CrosshairView, Component)
public:
    void SetLocked(bool locked) { _locked = locked; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Color _normalColor, _lockedColor{1, 0.2f, 0.12f, 1};
    Vec2 _barSize{3, 10};
    float _gap = 5; // units from the middle to each bar
    float _lockedScale = 0.82f;
    float _animationSpeed = 18; // the higher, the sooner size and colour change

    Ref<Object> _mark;
    std::vector<Ref<Picture>> _bars;
    bool _locked = false;
};
