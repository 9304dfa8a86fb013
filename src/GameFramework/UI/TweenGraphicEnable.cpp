/*
 * Switches the graphic at half the factor: with from true, it is on at 0.4 and off from 0.5.
 */
#include "GameFramework/UI/TweenGraphicEnable.h"
#include "engine/ui/Graphic.h"

namespace GameFramework {

FIELDS(TweenGraphicEnable, from)

void TweenGraphicEnable::SetEndToCurrentValue() {
    auto* graphic = Get<Graphic>();
    SetEnd(graphic && graphic->IsEnabled());
}

void TweenGraphicEnable::OnUpdate(float factor, bool) {
    if (auto* graphic = Get<Graphic>()) graphic->SetEnabled(from == (factor < 0.5f));
}

} // namespace GameFramework
