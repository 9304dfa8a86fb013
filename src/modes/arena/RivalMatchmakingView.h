#pragma once
#include "GameFramework/UI/UIBase.h"

class Button;
class Label;

// Finds five others to play with before the arena opens. They are bots, and it only takes a moment.
class RivalMatchmakingView : public GameFramework::UIBase {
    COMPONENT(RivalMatchmakingView, UIBase)
public:
    GameFramework::UILayer uiLayer() const override { return GameFramework::UILayer::Popup; }

protected:
    void OnCreate() override;
    void OnEnable() override { Run(); }

private:
    Routine Run();

    Ref<Label> _text;
    Ref<Button> _cancel;
};
