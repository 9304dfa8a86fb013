#pragma once
#include "GameFramework/UI/UIBase.h"

class Button;
class Label;

// Shows a short search for five other players before the arena opens. All of them are bots.
class RivalMatchmakingView : public GameFramework::UIBase {
    COMPONENT(RivalMatchmakingView, UIBase)
protected:
    void OnCreate() override;
    void OnEnable() override { Run(); }
    void OnDisable() override;

private:
    Routine Run();

    Ref<Label> _text;
    Ref<Button> _cancel;
};
