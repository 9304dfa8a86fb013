#pragma once
#include "engine/graphics/MeshRenderer.h"

// A flat mark on a surface, one metre wide before it is scaled. Lay its object's forward direction along the surface's
// normal, a few millimetres in front.
class DecalRenderer : public MeshRenderer {
    COMPONENT(DecalRenderer, MeshRenderer)
protected:
    void OnCreate() override;
};
