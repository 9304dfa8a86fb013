#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <optional>

class ScreenRect;

namespace GameFramework {

// A stick for the thumb. It appears where the thumb touches its area, or always stays in one place. Without a thumb,
// the keys W, A, S, D and the arrows move it.
class Joystick : public Component, public PressHandler, public DragHandler {
    COMPONENT(Joystick, Component)
public:
    // Gets the stick's direction, at most 1 long, when the thumb moves, and in each frame while keys are held. Not when the
    // thumb comes or goes.
    Event<Vec2> onMove;
    Event<> onDown;
    Event<> onMoveEnd;                              // the thumb or the keys have let go
    Event<const PointerEvent&> onMoveEndPointCheck; // the thumb was lifted at that place

    // Shows or hides the ring.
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
    void SetValue(Vec2 direction);

    Ref<ScreenRect> m_Joystick, m_JoystickKnob; // the ring, and the knob in it
    float maxRadius = 225;                      // how far the knob can move, in units
    bool isStatic = false;                      // the ring stays where it is
    bool isSeenAtRest = false;                  // for a stick that can move; a static one is always shown
    bool enableKeySimulation = true;
    Vec2 _rest;                 // the ring's place without a thumb
    std::optional<int> _finger; // the finger that holds the stick
    Vec2 _value;
};

} // namespace GameFramework
