#pragma once
#include "engine/scene/Component.h"

class Button;

// Keeps one button of several highlighted. Their clicks call SetSelect.
class SelectButtonGrp : public Component {
    COMPONENT(SelectButtonGrp, Component)
public:
    void SetSelect(Ref<Button> button);

protected:
    void OnStart() override;

private:
    Ref<Button> NowSelectButton, DefaultSelectButton;
    Color SelectColor;
};
