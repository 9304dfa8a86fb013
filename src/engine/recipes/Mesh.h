#pragma once
#include "engine/data/Asset.h"
#include "engine/media/MeshData.h"

// A model to draw and to touch, from a recipe like Models/Crate.mesh.json or made by code.
class Mesh : public Asset {
public:
    static const AssetKind Kind;

    Mesh() : Mesh(MeshData()) {}
    explicit Mesh(MeshData data) { SetData(std::move(data)); }
    void SetData(MeshData data);
    const MeshData& Data() const { return *_data; }
    // For those who go on using it when the mesh has changed.
    const std::shared_ptr<const MeshData>& Shared() const { return _data; }
    const Bounds& GetBounds() const { return _bounds; }

    // What the graphics device has of it; empty where nothing is drawn.
    struct Upload {
        virtual ~Upload() = default;
    };
    mutable std::unique_ptr<Upload> upload;

private:
    std::shared_ptr<const MeshData> _data;
    Bounds _bounds;
};
