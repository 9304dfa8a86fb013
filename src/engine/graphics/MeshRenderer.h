#pragma once
#include "engine/graphics/Renderer.h"
#include "engine/recipes/Mesh.h"

// Shows a mesh where its object is.
class MeshRenderer : public Renderer {
    COMPONENT(MeshRenderer, Renderer)
public:
    Mesh* GetMesh() const { return _own ? _own.get() : _mesh; }
    // A plain pointer is only for assets, because those are never destroyed.
    void SetMesh(Mesh* mesh);
    void SetMesh(std::shared_ptr<Mesh> mesh);

protected:
    Bounds GetBounds() const override { return GetMesh() ? GetMesh()->GetBounds() : Bounds(); }
    void Draw(DrawList& list) override;

private:
    Mesh* _mesh = nullptr;
    std::shared_ptr<Mesh> _own;
};
