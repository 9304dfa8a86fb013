#include "engine/graphics/InstancedRenderer.h"
#include "engine/graphics/DrawList.h"

FIELDS(InstancedRenderer)

// Things are visible up to so many times their own size away. On the last part of that distance they shrink, so that
// nothing pops up.
static constexpr float VisibleSizes = 130, VanishingShare = 0.25f;
static constexpr float LeastShadow = 8; // texels; so many small shadows aren't worth their time

// How much there is to see of a mesh, compared with others of its size, up to 1: less for a few blades of grass than for
// a bush.
static float Filled(const Mesh& mesh) {
    const MeshData& data = mesh.Data();
    float area = 0;
    for (size_t i = 0; i + 2 < data.indices.size(); i += 3) {
        auto corner = [&](size_t k) { return data.vertices[data.indices[i + k]].position; };
        area += Cross(corner(1) - corner(0), corner(2) - corner(0)).Length() / 2;
    }
    return std::min(area / std::max(mesh.GetBounds().Extents().SqrLength(), 1e-6f), 1.0f);
}

void InstancedRenderer::SetMesh(Mesh* mesh) {
    _mesh = mesh;
    _filled = mesh ? Filled(*mesh) : 1;
    SetPoses(std::vector(_poses));
}

void InstancedRenderer::SetPoses(const std::vector<Mat4>& poses) {
    _poses.clear();
    _bounds = {};
    _poses.reserve(poses.size());
    for (const Mat4& pose : poses) Add(pose);
}

void InstancedRenderer::Add(const Mat4& pose) {
    _poses.push_back(pose);
    if (_mesh) _bounds.Add(_mesh->GetBounds().Transformed(pose));
}

void InstancedRenderer::Draw(DrawList& list) {
    const View& view = list.GetView();
    Vec3 center = _mesh->GetBounds().Center();
    float radius = _mesh->GetBounds().Extents().Length();
    float sizes = VisibleSizes * (CastsShadow() ? 1 : _filled);
    for (const Mat4& pose : _poses) {
        Vec3 place = pose.Point(center);
        float size = radius * pose.Direction(Vec3::Up).Length();
        if (!view.Sees(place, size)) continue;
        if (view.IsShadowMap() && size < LeastShadow * view.PixelAt(place)) continue;
        float left = (1 - Distance(place, view.viewer) / (size * sizes)) / VanishingShare;
        if (left >= 1)
            list.Add(*_mesh, *GetMaterial(), pose);
        else if (left > 0)
            list.Add(*_mesh, *GetMaterial(), pose * Mat4::Pose(Vec3::Zero, Quat::Identity, Vec3::One * left));
    }
}
