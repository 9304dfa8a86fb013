#pragma once
#include "engine/graphics/MeshRenderer.h"

// A square of the sea's surface around its object. Its material moves it: Materials/Water.
class WaterRenderer : public MeshRenderer {
    COMPONENT(WaterRenderer, MeshRenderer)
protected:
    void OnCreate() override;
    Bounds GetBounds() const override;
    void Draw(DrawList& list) override;

private:
    float _size = 200; // metres, whatever the object's scale, which makes the waves higher
    int _cells = 40;   // from side to side, where the viewer is near

    float _tile = 0; // from side to side, in the space of the object
    std::shared_ptr<Mesh> _farMesh;
};
