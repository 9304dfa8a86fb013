#include "engine/ui/ScreenRect.h"
#include "engine/math/Math.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

FIELDS(ScreenRect, _anchorMin, _anchorMax, _pivot, _position, _size, _origin, _isPlaced, _actual)

ScreenRect& ScreenRect::Of(Object& object) {
    auto* rect = object.Get<ScreenRect>();
    return rect ? *rect : *object.Add<ScreenRect>();
}

void ScreenRect::OnCreate() { Place(); }

void ScreenRect::OnEnable() { Layout::Changed(object); }
void ScreenRect::OnDisable() { Layout::Changed(object); }

void ScreenRect::OnReorder() {
    Place();
    Layout::Changed(object);
    if (Canvas* canvas = GetCanvas()) canvas->Reorder();
}

Canvas* ScreenRect::GetCanvas() const { return object.GetInParents<Canvas>(); }

Rect ScreenRect::ParentArea() const {
    Object* parent = object.Parent();
    auto* outer = parent ? parent->Get<ScreenRect>() : nullptr;
    return outer ? outer->Area() : Rect();
}

// Moves the object by as much as the place that the anchors name has moved. So it keeps a position that code has given
// it.
void ScreenRect::Place() const {
    if (auto* canvas = object.Get<Canvas>(); canvas && !canvas->Outer()) {
        if (canvas->IsInWorld()) { // a screen in the world is placed like any other object
            _isPlaced = true;
            Resize(_size);
        }
        return;
    }
    Rect outer = ParentArea();
    Vec2 anchor = _anchorMin + (_anchorMax - _anchorMin) * _pivot;
    Vec2 origin = outer.min + outer.Size() * anchor;
    Vec3 local = object.LocalPosition();
    Vec2 position = _isPlaced ? Vec2{local.x, local.y} - _origin : _position;
    _origin = origin;
    _isPlaced = true;
    Vec3 next{origin.x + position.x, origin.y + position.y, local.z};
    if (next != local) object.SetLocalPosition(next);
    Resize(outer.Size() * (_anchorMax - _anchorMin) + _size);
}

void ScreenRect::Resize(Vec2 size) const {
    if (size == _actual) return;
    _actual = size;
    _sizeVersion++;
    for (Object* child : object.Children())
        if (auto* rect = child->Get<ScreenRect>()) rect->Place();
}

Vec2 ScreenRect::Size() const {
    if (!_isPlaced) Place();
    return _actual;
}

Rect ScreenRect::Area() const {
    Vec2 size = Size();
    return {size * _pivot * -1, size * (Vec2{1, 1} - _pivot)};
}

Vec2 ScreenRect::Position() const {
    if (!_isPlaced) return _position;
    Vec3 local = object.LocalPosition();
    return Vec2{local.x, local.y} - _origin;
}

void ScreenRect::SetPosition(Vec2 position) {
    if (!_isPlaced) Place();
    object.SetLocalPosition({_origin.x + position.x, _origin.y + position.y, object.LocalPosition().z});
}

void ScreenRect::SetAnchors(Vec2 min, Vec2 max) {
    _anchorMin = min;
    _anchorMax = max;
    Place();
}

void ScreenRect::SetPivot(Vec2 pivot) {
    _pivot = pivot;
    _sizeVersion++;
    Place();
}

void ScreenRect::SetSizeDelta(Vec2 size) {
    _size = size;
    Place();
}

void ScreenRect::SetOffsets(Vec2 min, Vec2 max) {
    SetSizeDelta(max - min);
    SetPosition(min + (max - min) * _pivot);
}

void ScreenRect::Stretch(float border) {
    SetAnchors({0, 0}, {1, 1});
    SetOffsets({border, border}, {-border, -border});
}

void ScreenRect::SetSize(Vec2 size) { SetSizeDelta(size - ParentArea().Size() * (_anchorMax - _anchorMin)); }

std::array<Vec3, 4> ScreenRect::Corners() const {
    Rect area = Area();
    auto corner = [&](float x, float y) { return object.ToWorld({x, y, 0}); };
    return {corner(area.min.x, area.min.y), corner(area.min.x, area.max.y), corner(area.max.x, area.max.y),
            corner(area.max.x, area.min.y)};
}

bool ScreenRect::ToLocal(Vec2 pixel, Vec2& local) const {
    Canvas* canvas = GetCanvas();
    Vec3 from{pixel.x, pixel.y, -1}, direction = Vec3::Forward;
    if (canvas && !canvas->PixelRay(pixel, from, direction)) return false;
    Mat4 inverse = object.Matrix().Inverse();
    Vec3 origin = inverse.Point(from), along = inverse.Direction(direction);
    if (std::abs(along.z) < 1e-12f) return false;
    float distance = -origin.z / along.z;
    if (distance < 0 && canvas && canvas->IsInWorld()) return false;
    Vec3 hit = origin + along * distance;
    local = {hit.x, hit.y};
    return true;
}

bool ScreenRect::Contains(Vec2 pixel) const {
    Vec2 local;
    return ToLocal(pixel, local) && Area().Contains(local);
}
