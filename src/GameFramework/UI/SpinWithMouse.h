#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

namespace GameFramework {

ENUM(DragMode, Inertial, FollowHand)

// Turns something, which the graphic beside this may show from elsewhere, as a finger drags across it. When that lets go
// it turns on for a while.
class SpinWithMouse : public Component, public DragHandler {
    COMPONENT(SpinWithMouse, Component)
public:
    void ApplyYaw(float degrees); // about its parent's upright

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
    float dampingPerFrame60fps = 0.88f;              // what a sixtieth of a second leaves of the speed
    float maxAngularSpeed = 1080, stopThreshold = 1; // degrees a second
    bool invertHorizontal = false;

    Quat _rest; // as it is seen at first, whenever this appears
    bool isDragging = false;
    float angularVelocityDegPerSec = 0;
};

} // namespace GameFramework
