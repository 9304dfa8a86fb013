#include "hud/IslandUI.h"
#include "GameFramework/UI/Appear.h"
#include "engine/ui/Canvas.h"
#include "world/IslandWarning.h"

FIELDS(IslandUI, _warningGroup)

void IslandUI::OnFrame() {
    bool isLeaving = IslandWarning::IsLeaving;
    if (std::exchange(_isShown, isLeaving) != isLeaving) Appear::Fade(_warningGroup, isLeaving);
}
