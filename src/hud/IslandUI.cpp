#include "hud/IslandUI.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Canvas.h"

FIELDS(IslandUI, _warningGroup)

static constexpr float FadeSeconds = 0.5f;

void IslandUI::ToggleIslandWarning(bool to) {
    Object* warning = &_warningGroup->object;
    Tween::Cancel(warning);
    Tween::Value(warning, _warningGroup->Alpha(), to ? 1 : 0, FadeSeconds,
                 [group = _warningGroup](float alpha) { group->SetAlpha(alpha); })
        .Ease(Ease::OutQuad);
}
