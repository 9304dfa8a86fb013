#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

// Turns an object elsewhere, which the graphic beside this shows, as a finger drags. By itself it sways from side to side.
class TurnTable : public Component, public DragHandler {
    COMPONENT(TurnTable, Component)
protected:
    void OnEnable() override { _angle = 0; }
    void OnFrame() override;
    void OnDrag(const PointerEvent& event) override;

private:
    Ref<Object> _turned;
    float _degreesPerScreen = 500; // for a way as long as the screen is high
    float _sway = 20, _swaySeconds = 8;

    float _angle = 0;
};
