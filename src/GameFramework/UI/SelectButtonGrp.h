#pragma once
#include "engine/scene/Component.h"

class Button;

// Keeps one of the buttons below its object highlighted: the one that was clicked last.
//     "SelectButtonGrp": {"DefaultSelectButton": "./Easy", "SelectColor": "#FFC233"}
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
