#include "hud/DripText.h"
#include "core/GameInfo.h"
#include "engine/scene/Time.h"
#include "engine/ui/Label.h"

FIELDS(DripText, _dripText, _hoverSpeed, _hoverOffset, _hoverScale, _dripSpeed, _dripOffset, _isDrip)

// Letters without an outline stand on paper, where bright colors can't be read.
static constexpr float ShadeOnPaper = 0.55f;

void DripText::OnEnable() {
    if (!_dripText) _dripText = Get<Label>();
    if (_dripText) _dripText->SetEffect([this](TextLayout& layout) { Bob(layout); });
}

void DripText::OnDisable() {
    if (_dripText) _dripText->SetEffect({});
}

void DripText::OnFrame() {
    if (_dripText) _dripText->Redraw();
}

void DripText::Bob(TextLayout& layout) const {
    double now = Time::Now();
    const Gradient* colors = _isDrip && GameInfo::Instance ? &GameInfo::Instance->DripGradient : nullptr;
    float shade = _dripText->Style().outlineWidth == 0 ? ShadeOnPaper : 1;
    for (const TextCharacter& character : layout.Characters()) {
        if (!character.isVisible) continue;
        TextVertex* corners = &layout.Meshes()[character.mesh].vertices[character.firstVertex];
        for (TextVertex& corner : std::span(corners, 4)) {
            Vec2& at = corner.position;
            at.y += _hoverScale * static_cast<float>(std::sin(now * _hoverSpeed + _hoverOffset * at.x));
            if (!colors) continue;
            double turns = now * _dripSpeed + (at.x + at.y) * _dripOffset;
            uint8_t alpha = corner.color.a;
            Color bright = (*colors)(static_cast<float>(turns - std::floor(turns)));
            corner.color = ToPixel(bright * shade);
            corner.color.a = alpha;
        }
    }
}
