#pragma once
#include "engine/scene/Component.h"

class CanvasGroup;

// Warns whoever leaves the waters of an island.
class IslandUI : public Component {
    COMPONENT(IslandUI, Component)
public:
    void ToggleIslandWarning(bool to);

private:
    Ref<CanvasGroup> _warningGroup;
};
