#include "engine/ui/Label.h"
#include "engine/scene/Methods.h"
#include "engine/ui/Sprite.h"
#include <limits>

FIELDS(Label, _text, _style, _margins)
METHODS(Label, SetText)

void Label::SetText(std::string_view text) {
    if (text == _text) return;
    _text = text;
    Redraw();
    Layout::Changed(object);
}

void Label::SetStyle(const TextStyle& style) {
    _style = style;
    Redraw();
    Layout::Changed(object);
}

void Label::SetEffect(std::function<void(TextLayout&)> effect) {
    _effect = std::move(effect);
    Redraw();
}

LayoutSizes Label::LayoutWidth() const {
    return {0, TextLayout::Measure(_text, _style).x + _margins.x + _margins.z};
}

LayoutSizes Label::LayoutHeight(float width) const {
    float room = _style.wrap ? width - _margins.x - _margins.z : std::numeric_limits<float>::infinity();
    return {0, TextLayout::Measure(_text, _style, room).y + _margins.y + _margins.w};
}

const TextLayout& Label::Laid() {
    Vec2 box = GetRect().Size() - Vec2{_margins.x + _margins.z, _margins.y + _margins.w};
    TextStyle style = _style;
    style.color = style.color * DrawnColor();
    _layout.Set(_text, style, box);
    return _layout;
}

void Label::Draw(ScreenMesh& mesh) {
    if (_text.empty()) return;
    Laid();
    if (_effect) _effect(_layout);
    Vec2 corner = GetRect().Area().min + Vec2{_margins.x, _margins.y};
    for (const TextMesh& page : _layout.Meshes()) {
        if (page.vertices.empty()) continue;
        ScreenLook look{.material = _material,
                        .glyphPage = page.page,
                        .faceEdge = _style.FaceEdge(),
                        .outlineEdge = _style.OutlineEdge(),
                        .outlineColor = _style.outlineWidth > 0 ? _style.outlineColor : Color::Clear};
        auto quads = mesh.Add(look, page.vertices.size() / 4);
        for (size_t i = 0; i < quads.size(); i++) {
            const TextVertex& from = page.vertices[i];
            quads[i] = {{from.position.x + corner.x, from.position.y + corner.y, 0}, from.uv, from.color};
        }
    }
    for (const TextSprite& symbol : _layout.Sprites())
        if (Sprite* sprite = Sprite::Find("TextSprites/" + std::string(symbol.name)))
            mesh.AddQuad({.texture = sprite->GetTexture()},
                         {symbol.place.min + corner, symbol.place.max + corner}, sprite->Uv(), symbol.color);
}
