#pragma once
#include "engine/data/Asset.h"
#include "engine/media/MeshData.h"
#include <atomic>

// A model, for pictures and for colliders, from a recipe like Models/Crate.mesh.json or made by code.
class Mesh : public Asset {
public:
    static const AssetKind Kind;

    Mesh() : Mesh(MeshData()) {}
    explicit Mesh(MeshData data);
    const MeshData& Data() const { return *_data; }
    // For users who need the data longer than the mesh lives.
    const std::shared_ptr<const MeshData>& Shared() const { return _data; }
    const Bounds& GetBounds() const { return _bounds; }

    // The mesh's copy on the graphics device; null as long as it wasn't drawn.
    struct Upload {
        virtual ~Upload() = default;
    };
    mutable std::unique_ptr<Upload> upload;
    // Prepares the copy of a model that was just loaded, on the loader's thread; none where nothing is drawn.
    static inline std::atomic<void (*)(const Mesh&)> PrepareUpload = nullptr;

private:
    std::shared_ptr<const MeshData> _data;
    Bounds _bounds;
};
