#include "engine/recipes/Mesh.h"
#include "engine/recipes/Recipes.h"

static std::unique_ptr<Asset> LoadMesh(const AssetFile& file) {
    MeshData data;
    if (!BuildMesh(file, data)) return nullptr;
    auto mesh = std::make_unique<Mesh>(std::move(data));
    if (auto prepare = Mesh::PrepareUpload.load()) prepare(*mesh);
    return mesh;
}

const AssetKind Mesh::Kind{".mesh.json", LoadMesh};

Mesh::Mesh(MeshData data)
    : _data(std::make_shared<const MeshData>(std::move(data))), _bounds(_data->GetBounds()) {}
