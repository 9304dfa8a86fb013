#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

// Shows its child, with a camera in it, while a screen hides the picture, and then goes. Graphics drivers finish a shader
// when they first draw with it: players would notice that later.
class Rehearsal : public Component {
    COMPONENT(Rehearsal, Component)
protected:
    void OnStart() override;

private:
    Routine Perform();

    Ref<Object> _stage; // inactive until the screen in front is complete
};
