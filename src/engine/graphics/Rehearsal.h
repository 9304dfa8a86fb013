#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

// Draws one thing of each look while a screen hides them, and then destroys its object. Graphics drivers finish a shader
// only when something is first drawn with it, and players would notice that delay later.
class Rehearsal : public Component {
    COMPONENT(Rehearsal, Component)
protected:
    void OnStart() override;

private:
    Routine Perform();

    Ref<Object> _stage; // the things and a camera; inactive at first
};
