#include "hud/IslandUI.h"
#include "GameFramework/UI/Appear.h"
#include "engine/ui/Canvas.h"

FIELDS(IslandUI, _warningGroup)

static constexpr float FadeSeconds = 0.5f;

void IslandUI::ToggleIslandWarning(bool to) { Appear::Fade(_warningGroup, to, FadeSeconds); }
