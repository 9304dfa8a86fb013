#include "engine/ui/Graphic.h"
#include "engine/graphics/Material.h"
#include "engine/math/Bounds.h"
#include "engine/ui/Canvas.h"

FIELDS(Graphic, _color, _takesPointer, _material)
FIELDS(TouchArea)

ScreenRect& Graphic::GetRect() const {
    if (!_rect) _rect = &ScreenRect::Of(object);
    return *_rect;
}

bool Graphic::IsNear(Vec2 pixel) const {
    ScreenRect& rect = GetRect();
    if (_around.pose != object.PoseVersion() || _around.size != rect.SizeVersion()) {
        Bounds bounds;
        for (Vec3 corner : rect.Corners()) bounds.Add(corner);
        _around = {{{bounds.min.x, bounds.min.y}, {bounds.max.x, bounds.max.y}},
                   object.PoseVersion(),
                   rect.SizeVersion()};
    }
    return _around.area.Contains(pixel);
}

void Graphic::SetColor(Color color) {
    if (color == _color) return;
    _color = color;
    Redraw();
}

void Graphic::SetTint(Color tint) {
    if (tint == _tint) return;
    _tint = tint;
    Redraw();
}

void Graphic::SetMaterial(Material* material) {
    _material = material;
    Redraw();
}

void Graphic::OnEnable() {
    GetRect();
    if (auto* canvas = object.GetInParents<Canvas>()) canvas->Reorder();
}

void Graphic::OnDisable() {
    if (auto* canvas = object.GetInParents<Canvas>()) canvas->Reorder();
}

bool Graphic::Update() {
    ScreenRect& rect = GetRect();
    if (rect.SizeVersion() != _sizeVersion) _isStale = true;
    if (!_isStale && !_isMoved && object.PoseVersion() == _poseVersion) return false;
    if (_isStale) {
        _mesh.Clear();
        if (rect.Size().x >= 0 && rect.Size().y >= 0) Draw(_mesh);
    }
    _sizeVersion = rect.SizeVersion();
    _poseVersion = object.PoseVersion();
    _isStale = _isMoved = false;
    return true;
}
