#pragma once
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

class Canvas;

// A rectangle on a screen. Its two anchors are places in the parent's rectangle, from 0, 0 in the lower left corner to
// 1, 1 in the upper right one. If both anchors are the same point, the rectangle keeps its size; if not, it is
// stretched with the parent. Every change takes effect at once, for the children too. The object's position is that of
// the pivot; code may also move the object itself.
class ScreenRect : public Component {
    COMPONENT(ScreenRect, Component)
public:
    // The ScreenRect of the object, which is added if there is none.
    static ScreenRect& Of(Object& object);

    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 both) { SetAnchors(both, both); }
    void SetPivot(Vec2 pivot);
    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }

    // The pivot's distance from the place that the anchors give it.
    Vec2 Position() const;
    void SetPosition(Vec2 position);
    // The size minus the distance between the anchors.
    Vec2 SizeDelta() const { return _size; }
    void SetSizeDelta(Vec2 size);
    // Distances of the corners from their anchors: SetOffsets({10, 10}, {-10, -10}) leaves a border of 10.
    void SetOffsets(Vec2 min, Vec2 max);
    // Fills the parent, except for a border.
    void Stretch(float border = 0);

    Vec2 Size() const;
    void SetSize(Vec2 size); // whatever the anchors are
    // The area in the object's own space, where the pivot is at 0, 0.
    Rect Area() const;
    uint32_t SizeVersion() const { return _sizeVersion; }

    // The four corners in the world, from the lower left one clockwise.
    std::array<Vec3, 4> Corners() const;
    // The point of the rectangle's plane under a pixel of the screen; false if the plane is behind the camera there.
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
    // The place that the anchors gave the pivot at the last placement. It belongs to the object's pose, so copies get
    // both.
    mutable Vec2 _origin;
    mutable bool _isPlaced = false;
    mutable Vec2 _actual;
    mutable uint32_t _sizeVersion = 0;
};
