#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <optional>

class ScreenRect;

// Walks: a stick that comes to wherever a thumb lands in its area. Without a thumb the keys W, A, S, D and the arrows
// move it.
class MobileJoystick : public Component, public PressHandler, public DragHandler {
    COMPONENT(MobileJoystick, Component)
public:
    Vec2 Value() const { return _value; }
    bool LocalInputOnly = false; // moves nothing in the game; for screens that read its value

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return true; }

private:
    void Follow(Vec2 pixel);
    void LetGo();
    void Move(Vec2 direction);

    Ref<ScreenRect> _visual, _handle; // the ring, and the knob in it
    float _radius = 110;              // how far the knob goes
    Vec2 _rest;                       // of the ring
    std::optional<int> _finger;       // that holds it
    Vec2 _value;
};
