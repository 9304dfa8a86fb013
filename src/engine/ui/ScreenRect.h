#pragma once
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

class Canvas;

// A rectangle on a screen, placed in that of its parent, whose lower left corner is the anchor 0, 0 and whose upper
// right one is 1, 1. Both anchors at one point keep the size, anchors apart stretch along.
// Every change takes effect at once, for the children too. The object's position is where the pivot lies; code may
// also move the object itself.
class ScreenRect : public Component {
    COMPONENT(ScreenRect, Component)
public:
    // The one of the object, added if need be.
    static ScreenRect& Of(Object& object);

    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 both) { SetAnchors(both, both); }
    void SetPivot(Vec2 pivot);
    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }

    // Of the pivot, from where the anchors would have it.
    Vec2 Position() const;
    void SetPosition(Vec2 position);
    // What the size has more than the distance of the anchors.
    Vec2 SizeDelta() const { return _size; }
    void SetSizeDelta(Vec2 size);
    // Distances of the corners from their anchors: SetOffsets({10, 10}, {-10, -10}) leaves a border of 10.
    void SetOffsets(Vec2 min, Vec2 max);
    // Fills the parent.
    void Stretch(float border = 0);

    Vec2 Size() const;
    void SetSize(Vec2 size); // whatever the anchors are
    // In the object's own space, where the pivot is 0, 0.
    Rect Area() const;
    uint32_t SizeVersion() const { return _sizeVersion; }

    // The four corners in the world, from the lower left one clockwise.
    std::array<Vec3, 4> Corners() const;
    // The point of the rectangle's plane under a pixel of the screen; false when there is none, behind the camera.
    bool ToLocal(Vec2 pixel, Vec2& local) const;
    bool Contains(Vec2 pixel) const;

    Canvas* GetCanvas() const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnReorder() override;

private:
    friend class Canvas;
    void Place() const;
    void Resize(Vec2 size) const;
    Rect ParentArea() const;

    Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    Vec2 _position, _size{100, 100}; // _position is only read until the first placement
    // Where the anchors put the pivot at the last placement. Copied along with the object's pose, which it goes with.
    mutable Vec2 _origin;
    mutable bool _isPlaced = false;
    mutable Vec2 _actual;
    mutable uint32_t _sizeVersion = 0;
};
