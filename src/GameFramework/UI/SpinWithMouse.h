#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

namespace GameFramework {

ENUM(DragMode, Inertial, FollowHand)

// Dragging across this graphic turns an object, for example a model that the graphic shows. After the drag, the object
// turns on for a moment.
class SpinWithMouse : public Component, public DragHandler {
    COMPONENT(SpinWithMouse, Component)
public:
    void ApplyYaw(float degrees); // about the parent's up axis

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDragBegin(const PointerEvent&) override { isDragging = true; }
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent&) override { isDragging = false; }

private:
    Ref<Object> target; // none: this object
    DragMode mode = DragMode::Inertial;
    float degreesPerScreenWidth = 360;
    float dampingPerFrame60fps = 0.88f;              // the share of the speed that is left after 1/60 s
    float maxAngularSpeed = 1080, stopThreshold = 1; // degrees per second
    bool invertHorizontal = false;

    Quat _rest; // the rotation at creation; restored whenever the graphic appears
    bool isDragging = false;
    float angularVelocityDegPerSec = 0;
};

} // namespace GameFramework
