#pragma once
#include "engine/scene/Component.h"

// Gives the MeshCollider of its object the shape of the visible model.
class SolidModel : public Component {
    COMPONENT(SolidModel, Component)
protected:
    void OnCreate() override;
};
