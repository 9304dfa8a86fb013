#include "engine/graphics/WaterRenderer.h"
#include "engine/graphics/DrawList.h"

FIELDS(WaterRenderer, _size, _cells)

static MeshData Grid(float size, uint32_t cells) {
    MeshData mesh;
    for (uint32_t row = 0; row <= cells; row++)
        for (uint32_t column = 0; column <= cells; column++) {
            auto at = [&](uint32_t i) {
                return (static_cast<float>(i) / static_cast<float>(cells) - 0.5f) * size;
            };
            mesh.vertices.push_back({.position = {at(column), 0, at(row)}, .normal = Vec3::Up});
        }
    for (uint32_t row = 0; row < cells; row++)
        for (uint32_t column = 0; column < cells; column++) {
            uint32_t corner = row * (cells + 1) + column, next = corner + cells + 1;
            for (uint32_t index : {corner, next, next + 1, corner, next + 1, corner + 1})
                mesh.indices.push_back(index);
        }
    return mesh;
}

void WaterRenderer::OnCreate() {
    float size = _size / std::max(object.Scale().x, 1e-3f);
    auto cells = static_cast<uint32_t>(std::clamp(_cells, 1, 256));
    SetMesh(std::make_shared<Mesh>(Grid(size, cells)));
    _farMesh = std::make_shared<Mesh>(Grid(size, std::max(cells / 5, 1u)));
    SetCastsShadow(false);
    PreferMaterial("Materials/Water");
}

void WaterRenderer::Draw(DrawList& list) {
    Vec3 away = list.GetView().position - object.Position();
    bool isNear = std::max(std::abs(away.x), std::abs(away.z)) < _size * 0.75f;
    list.Add(isNear ? *GetMesh() : *_farMesh, *GetMaterial(), object.Matrix(), Extra());
}
