#pragma once
#include "engine/scene/Component.h"

// Gives its object's MeshCollider the shape that is seen.
class SolidModel : public Component {
    COMPONENT(SolidModel, Component)
protected:
    void OnCreate() override;
};
