#pragma once
#include "engine/scene/Component.h"

// Hides one object and shows another once the world's story has ended. Checked whenever the island is entered.
class EndGameToggles : public Component {
    COMPONENT(EndGameToggles, Component)
protected:
    void OnStart() override { Choose(); }

private:
    Routine Choose();

    Ref<Object> _disableInEndGame, _enableInEndGame; // each may be none
};
