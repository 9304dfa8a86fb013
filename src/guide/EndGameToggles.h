#pragma once
#include "engine/scene/Component.h"

// What is there only until a world's story has ended, or only from then on, whenever its island is entered.
class EndGameToggles : public Component {
    COMPONENT(EndGameToggles, Component)
protected:
    void OnStart() override { Choose(); }

private:
    Routine Choose();

    Ref<Object> _disableInEndGame, _enableInEndGame; // each may be none
};
