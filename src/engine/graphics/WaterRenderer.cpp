#include "engine/graphics/WaterRenderer.h"
#include "engine/graphics/DrawList.h"

FIELDS(WaterRenderer, _size, _cells)

// A surface is drawn in tiles, because only those near the viewer need their waves.
static constexpr uint32_t TilesPerSide = 4;
static constexpr uint32_t CoarseCells = 5; // as many times longer are the sides of cells in the distance
static constexpr float HighestWave = 1;    // metres
static constexpr float WavesEnd = 150;     // metres to the side; farther away a wave is lower than a pixel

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
    _tile = _size / TilesPerSide / std::max(object.Scale().x, 1e-3f);
    auto cells = static_cast<uint32_t>(std::clamp(_cells, 1, 256));
    SetMesh(std::make_shared<Mesh>(Grid(_tile, std::max(cells / TilesPerSide, 1u))));
    _farMesh = std::make_shared<Mesh>(Grid(_tile, std::max(cells / TilesPerSide / CoarseCells, 1u)));
    SetCastsShadow(false);
    PreferMaterial("Materials/Water");
}

Bounds WaterRenderer::GetBounds() const {
    float reach = _tile * TilesPerSide / 2;
    return {{-reach, 0, -reach}, {reach, 0, reach}};
}

void WaterRenderer::Draw(DrawList& list) {
    const View& view = list.GetView();
    float radius = _size / TilesPerSide * 0.71f; // of the circle around a tile
    for (uint32_t row = 0; row < TilesPerSide; row++)
        for (uint32_t column = 0; column < TilesPerSide; column++) {
            auto at = [&](uint32_t i) {
                return (static_cast<float>(i) + 0.5f - TilesPerSide / 2.0f) * _tile;
            };
            Mat4 pose = object.Matrix() * Mat4::Pose({at(column), 0, at(row)}, Quat::Identity, Vec3::One);
            Vec3 middle = pose.Point(Vec3::Zero);
            if (!view.Sees(middle, radius, middle.y + HighestWave)) continue;
            Vec3 away = middle - view.position;
            bool isNear = Vec2{away.x, away.z}.Length() < WavesEnd + radius;
            list.Add(isNear ? *GetMesh() : *_farMesh, *GetMaterial(), pose, Extra());
        }
}
