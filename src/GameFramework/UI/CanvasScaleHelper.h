#pragma once
#include "engine/scene/Component.h"

// Fits its canvas to the width of a screen like that of a tablet, and to the height of a wide one.
class CanvasScaleHelper : public Component {
    COMPONENT(CanvasScaleHelper, Component)
protected:
    void OnStart() override;
};
