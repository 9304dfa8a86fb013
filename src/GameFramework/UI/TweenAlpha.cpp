#include "GameFramework/UI/TweenAlpha.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace GameFramework {

FIELDS(TweenAlpha, from, to)

float TweenAlpha::value() const {
    if (auto* graphic = Get<Graphic>()) return graphic->GetColor().a;
    auto* group = Get<CanvasGroup>();
    return group ? group->Alpha() : 1;
}

void TweenAlpha::SetValue(float value) {
    if (auto* graphic = Get<Graphic>())
        graphic->SetColor(graphic->GetColor().WithAlpha(value));
    else if (auto* group = Get<CanvasGroup>())
        group->SetAlpha(value);
}

} // namespace GameFramework
