/*
 * Reads and writes the alpha of the first component found: renderer, then graphic, then canvas
 * group. Both methods must keep this order, so that a tween writes to the component it read from.
 */
#include "GameFramework/UI/TweenAlpha.h"
#include "GameFramework/ShaderDefine.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace GameFramework {

FIELDS(TweenAlpha, from, to)

float TweenAlpha::value() const {
    if (auto* renderer = Get<Renderer>()) return ShaderDefine::ColorOf(*renderer).a;
    if (auto* graphic = Get<Graphic>()) return graphic->GetColor().a;
    auto* group = Get<CanvasGroup>();
    // An object with none of them counts as opaque, and SetValue leaves it alone.
    return group ? group->Alpha() : 1;
}

void TweenAlpha::SetValue(float value) {
    if (auto* renderer = Get<Renderer>())
        ShaderDefine::SetColor(*renderer, ShaderDefine::ColorOf(*renderer).WithAlpha(value));
    else if (auto* graphic = Get<Graphic>())
        graphic->SetColor(graphic->GetColor().WithAlpha(value));
    else if (auto* group = Get<CanvasGroup>())
        group->SetAlpha(value);
}

} // namespace GameFramework
