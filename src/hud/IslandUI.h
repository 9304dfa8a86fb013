#pragma once
#include "engine/scene/Component.h"

class CanvasGroup;

// Warns a player who leaves the waters of an island.
class IslandUI : public Component {
    COMPONENT(IslandUI, Component)
protected:
    void OnFrame() override;

private:
    Ref<CanvasGroup> _warningGroup;
    bool _isShown = false;
};
