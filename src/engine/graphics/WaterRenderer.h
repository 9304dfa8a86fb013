#pragma once
#include "engine/graphics/MeshRenderer.h"

// A square piece of the sea's surface around its object. The material makes the waves: Materials/Water.
class WaterRenderer : public MeshRenderer {
    COMPONENT(WaterRenderer, MeshRenderer)
protected:
    void OnCreate() override;
    Bounds GetBounds() const override;
    void Draw(DrawList& list) override;

private:
    float _size = 200; // metres; doesn't depend on the object's scale, which only makes the waves higher
    int _cells = 40;   // from side to side, where the viewer is near

    float _tile = 0; // from side to side, in the space of the object
    std::shared_ptr<Mesh> _farMesh;
};
