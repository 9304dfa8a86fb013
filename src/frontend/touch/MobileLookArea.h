#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <utility>

// Turns the view by drags. Lies behind everything else on the screen.
class MobileLookArea : public Component, public DragHandler {
    COMPONENT(MobileLookArea, Component)
public:
    // For whatever a finger can go on from to look around: by a drag in degrees to the right and up, and its end.
    static void Turn(Vec2 degrees);
    static void EndTurn();

    bool LocalInputOnly =
        false; // turns nothing in the game; for screens that take the drags themselves, in pixels
    Vec2 ConsumeDelta() { return std::exchange(_localDelta, {}); }

protected:
    void OnDisable() override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent&) override;
    bool DragsAtOnce() const override { return true; }

private:
    float _sensitivity = 0.12f; // degrees for each pixel
    Vec2 _localDelta;
};
