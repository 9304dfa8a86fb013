#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"

class Component;
class Graphic;
class Object;

// What a finger, or the mouse, does on screens. Positions are pixels from the lower left corner.
struct PointerEvent {
    int finger = 0;
    Vec2 position, pressPosition, delta;
    Ref<Object> pressed; // what was under the finger when it came down
};

// Implemented by components that want to hear of it. The innermost object around what is under the finger hears it, with
// all its components, each kind for itself: a button in a list is pressed, while the list is dragged. What is switched
// off meanwhile hears no end of it.

// All of a finger's way goes to whoever was pressed, even outside of it. A click is pressing and letting go of the
// same thing, while it still exists and nobody else has begun to drag.
class PressHandler {
public:
    virtual void OnPress(const PointerEvent&) {}
    virtual void OnRelease(const PointerEvent&) {}
    virtual void OnClick(const PointerEvent&) {}

protected:
    ~PressHandler() = default;
};

class DragHandler {
public:
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}
    // For what follows the finger: its first pixel already counts, though it may only be a tremble.
    virtual bool DragsAtOnce() const { return false; }

protected:
    ~DragHandler() = default;
};

// Something was let go above it after a drag; `pressed` is where the drag began.
class DropHandler {
public:
    virtual void OnDrop(const PointerEvent&) {}

protected:
    ~DropHandler() = default;
};

// The mouse, or a finger that is down, comes and goes.
class HoverHandler {
public:
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}

protected:
    ~HoverHandler() = default;
};

class ScrollHandler {
public:
    virtual void OnScroll(Vec2 notches) = 0;

protected:
    ~ScrollHandler() = default;
};

// Decides for its object and all below whether a pixel counts.
class HitFilter {
public:
    virtual bool LetsThrough(Vec2 pixel) const = 0;

protected:
    ~HitFilter() = default;
};

// Components beside a control hear when the gamepad or the keyboard reaches, leaves and uses it.
class FocusHandler {
public:
    virtual void OnFocus(bool) {}
    virtual void OnKeyUse() {}

protected:
    ~FocusHandler() = default;
};

class Pointer {
public:
    // The foremost graphic there that takes fingers.
    static Graphic* HitTest(Vec2 pixel);
    static void Update(); // by the frame
};
