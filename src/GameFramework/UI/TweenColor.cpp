/*
 * Reads and writes the color of the first component found: renderer, then graphic, then light.
 * With none of them, the value is black and writing does nothing.
 */
#include "GameFramework/UI/TweenColor.h"
#include "GameFramework/ShaderDefine.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/Graphic.h"

namespace GameFramework {

FIELDS(TweenColor, from, to)

Color TweenColor::value() const {
    if (auto* renderer = Get<Renderer>()) return ShaderDefine::ColorOf(*renderer);
    if (auto* graphic = Get<Graphic>()) return graphic->GetColor();
    auto* light = Get<Light>();
    return light ? light->GetColor() : Color::Black;
}

void TweenColor::SetValue(Color value) {
    if (auto* renderer = Get<Renderer>()) return ShaderDefine::SetColor(*renderer, value);
    if (auto* graphic = Get<Graphic>()) return graphic->SetColor(value);
    auto* light = Get<Light>();
    if (!light) return;
    light->SetColor(value);
    // Alpha doesn't count. Channels of 0.003 add up to 0.009 and switch the light off; 0.004 gives
    // 0.012 and keeps it on.
    light->SetEnabled(value.r + value.g + value.b > 0.01f);
}

} // namespace GameFramework
