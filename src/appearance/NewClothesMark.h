#pragma once
#include "core/Appearance.h"
#include "engine/scene/Component.h"

// Shows the graphic on the same object while there are clothes that the player hasn't tried on.
class NewClothesMark : public Component {
    COMPONENT(NewClothesMark, Component)
protected:
    void OnLateFrame() override;

private:
    ColoringPart _part = ColoringPart::Skin; // Skin stands for all parts
};
