#include "hud/IslandUI.h"
#include "GameFramework/UI/Appear.h"
#include "engine/ui/Canvas.h"

FIELDS(IslandUI, _warningGroup)

void IslandUI::ToggleIslandWarning(bool to) { Appear::Fade(_warningGroup, to); }
