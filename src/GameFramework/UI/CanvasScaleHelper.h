#pragma once
#include "engine/scene/Component.h"

// Scales its canvas by the screen's width on narrow screens like a tablet's, and by the height on wide ones.
class CanvasScaleHelper : public Component {
    COMPONENT(CanvasScaleHelper, Component)
protected:
    void OnStart() override;
};
