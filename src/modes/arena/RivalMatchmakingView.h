#pragma once
#include "engine/scene/Component.h"

class Button;
class Label;

// Finds five others to play with before the arena opens. They are bots, and it only takes a moment.
class RivalMatchmakingView : public Component {
    COMPONENT(RivalMatchmakingView, Component)
protected:
    void OnCreate() override;

private:
    Routine Run();

    Ref<Label> _text;
    Ref<Button> _cancel;
};
