#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/DrawList.h"

FIELDS(MeshRenderer, _mesh)

void MeshRenderer::SetMesh(Mesh* mesh) {
    _mesh = mesh;
    _own = nullptr;
    Moved();
}

void MeshRenderer::SetMesh(std::shared_ptr<Mesh> mesh) {
    _own = std::move(mesh);
    Moved();
}

void MeshRenderer::Draw(DrawList& list) { list.Add(*GetMesh(), *GetMaterial(), object.Matrix(), Extra()); }
