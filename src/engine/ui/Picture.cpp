#include "engine/ui/Picture.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Math.h"

FIELDS(Picture, _sprite, _kind, _fillMethod, _fill, _density, _keepsAspect)
FIELDS(TexturePicture, _texture, _part)

void Picture::SetSprite(Sprite* sprite) {
    if (sprite == _sprite) return;
    _sprite = sprite;
    _own = nullptr;
    Redraw();
    Layout::Changed(object);
}

void Picture::SetSprite(std::shared_ptr<Sprite> sprite) {
    SetSprite(sprite.get());
    _own = std::move(sprite);
}

void Picture::SetKind(PictureKind kind) {
    _kind = kind;
    Redraw();
}

void Picture::SetKeepAspect(bool keep) {
    _keepsAspect = keep;
    Redraw();
}

void Picture::SetDensity(float density) {
    _density = std::max(density, 0.01f);
    Redraw();
}

void Picture::SetFill(float fill) {
    fill = Clamp01(fill);
    if (fill == _fill) return;
    _fill = fill;
    Redraw();
}

void Picture::SetFillMethod(FillMethod method) {
    _fillMethod = method;
    Redraw();
}

LayoutSizes Picture::LayoutWidth() const { return {0, _sprite ? _sprite->Size().x : 0}; }
LayoutSizes Picture::LayoutHeight(float) const { return {0, _sprite ? _sprite->Size().y : 0}; }

Rect Picture::Place() const {
    Rect area = GetRect().Area();
    if (!_keepsAspect || !_sprite || _sprite->Size().x <= 0 || _sprite->Size().y <= 0) return area;
    Vec2 size = _sprite->Size();
    size *= std::min(area.Size().x / size.x, area.Size().y / size.y);
    return {area.Center() - size * 0.5f, area.Center() + size * 0.5f};
}

void Picture::Draw(ScreenMesh& mesh) {
    ScreenLook look{.texture = _sprite ? _sprite->GetTexture() : nullptr, .material = _material};
    Rect place = Place();
    if (_kind == PictureKind::Filled)
        DrawFilled(mesh, look, place);
    else if (_kind == PictureKind::Sliced && _sprite)
        DrawSliced(mesh, look, place);
    else
        mesh.AddQuad(look, place, _sprite ? _sprite->Uv() : Rect(), ToPixel(GetColor()));
}

void Picture::DrawSliced(ScreenMesh& mesh, const ScreenLook& look, const Rect& place) const {
    Vec4 border = _sprite->Border();
    Vec2 size = _sprite->Size(), room = place.Size();
    // Borders that don't fit shrink together.
    float scale = 1 / _density;
    scale = std::min({scale, room.x / std::max(border.x + border.z, 0.01f),
                      room.y / std::max(border.y + border.w, 0.01f)});
    float x[4] = {place.min.x, place.min.x + border.x * scale, place.max.x - border.z * scale, place.max.x};
    float y[4] = {place.min.y, place.min.y + border.y * scale, place.max.y - border.w * scale, place.max.y};
    float u[4] = {0, border.x / size.x, 1 - border.z / size.x, 1};
    float v[4] = {0, border.y / size.y, 1 - border.w / size.y, 1};
    for (int column = 0; column < 3; column++)
        for (int row = 0; row < 3; row++)
            if (x[column + 1] > x[column] && y[row + 1] > y[row])
                mesh.AddQuad(look, {{x[column], y[row]}, {x[column + 1], y[row + 1]}},
                             _sprite->Uv({{u[column], v[row]}, {u[column + 1], v[row + 1]}}),
                             ToPixel(GetColor()));
}

void Picture::DrawFilled(ScreenMesh& mesh, const ScreenLook& look, const Rect& place) const {
    auto at = [&](Vec2 share) { return place.min + place.Size() * share; };
    Pixel color = ToPixel(GetColor());
    if (_fillMethod < FillMethod::Clockwise) {
        Rect part{{0, 0}, {1, 1}};
        if (_fillMethod == FillMethod::Left) part.max.x = _fill;
        if (_fillMethod == FillMethod::Right) part.min.x = 1 - _fill;
        if (_fillMethod == FillMethod::Bottom) part.max.y = _fill;
        if (_fillMethod == FillMethod::Top) part.min.y = 1 - _fill;
        if (_fill > 0)
            mesh.AddQuad(look, {at(part.min), at(part.max)}, _sprite ? _sprite->Uv(part) : Rect(), color);
        return;
    }
    // Triangles from the middle to the edge, cut at the corners; each is a quad with two equal vertices.
    auto edge = [&](float turn) {
        float angle = turn * 2 * Pi * (_fillMethod == FillMethod::Clockwise ? 1.0f : -1.0f);
        Vec2 direction{std::sin(angle), std::cos(angle)};
        return Vec2{0.5f, 0.5f} + direction * (0.5f / std::max(std::abs(direction.x), std::abs(direction.y)));
    };
    static constexpr float corners[] = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
    for (int i = 0; i < 5 && corners[i] < _fill; i++) {
        Vec2 shares[4] = {
            {0.5f, 0.5f}, edge(corners[i]), edge(std::min(corners[i + 1], _fill)), {0.5f, 0.5f}};
        auto quad = mesh.Add(look);
        for (int k = 0; k < 4; k++) {
            Vec2 position = at(shares[k]), uv = _sprite ? _sprite->Uv({shares[k], shares[k]}).min : Vec2();
            quad[k] = {{position.x, position.y, 0}, uv, color};
        }
    }
}

void TexturePicture::SetTexture(Texture* texture) {
    _texture = texture;
    Redraw();
}

void TexturePicture::SetPart(const Rect& part) {
    _part = {part.min.x, part.min.y, part.max.x, part.max.y};
    Redraw();
}

void TexturePicture::Draw(ScreenMesh& mesh) {
    if (_texture)
        mesh.AddQuad({.texture = _texture, .material = _material}, GetRect().Area(),
                     {{_part.x, _part.y}, {_part.z, _part.w}}, ToPixel(GetColor()));
}
