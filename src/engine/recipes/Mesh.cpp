/*
 * Loads models from recipe files and, where a hook is set, prepares their upload before they are
 * handed out.
 */
#include "engine/recipes/Mesh.h"
#include "engine/recipes/Recipes.h"

static std::unique_ptr<Asset> LoadMesh(const AssetFile& file) {
    MeshData data;
    if (!BuildMesh(file, data)) return nullptr;
    auto mesh = std::make_unique<Mesh>(std::move(data));
    if (auto prepare = Mesh::PrepareUpload.load()) prepare(*mesh);
    return mesh;
}

// Shown in place of a missing model.
static Asset& StandIn() {
    static Mesh box([] {
        MeshData data;
        BuildMesh({"", "Missing model", R"({"parts": [{"box": 0.3}]})"}, data);
        return data;
    }());
    return box;
}

const AssetKind Mesh::Kind{".mesh.json", LoadMesh, StandIn};

// `_bounds` is computed from `_data`, as `data` has been moved from by then; this needs `_data`
// declared first.
Mesh::Mesh(MeshData data)
    : _data(std::make_shared<const MeshData>(std::move(data))), _bounds(_data->GetBounds()) {}
