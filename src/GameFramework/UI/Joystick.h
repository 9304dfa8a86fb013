#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <optional>

class ScreenRect;

namespace GameFramework {

// A stick that comes to wherever a thumb lands in its area, or stays where it is. Without a thumb the keys W, A, S, D and the
// arrows move it.
class Joystick : public Component, public PressHandler, public DragHandler {
    COMPONENT(Joystick, Component)
public:
    Event<Vec2> onMove; // when it has moved; at most 1 long
    Event<> onDown;
    Event<> onMoveEnd;                              // by thumb or keys
    Event<const PointerEvent&> onMoveEndPointCheck; // by thumb: where it was lifted

    // Whether the ring is seen.
    void SetJoystickState(bool shown);
    Vec2 Value() const { return _value; }

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { ResetJoystick(); }
    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return true; }

private:
    void PutRing(Vec2 place);
    void SetKnobPos(Vec2 pixel);
    void ResetJoystick();
    void Move(Vec2 direction);

    Ref<ScreenRect> m_Joystick, m_JoystickKnob; // the ring, and the knob in it
    float maxRadius = 225;                      // how far the knob goes
    bool isStatic = false;                      // the ring stays where it is
    bool isSeenAtRest = false;                  // a static one always is
    bool enableKeySimulation = true;
    Vec2 _rest;                 // of the ring
    std::optional<int> _finger; // that holds it
    Vec2 _value;
};

} // namespace GameFramework
