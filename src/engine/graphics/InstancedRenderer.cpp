#include "engine/graphics/InstancedRenderer.h"
#include "engine/graphics/DrawList.h"

FIELDS(InstancedRenderer, _mesh)

// Small ones are only seen from near: from as many times their own size away. On the last part of it they shrink.
static constexpr float VisibleSizes = 130, VanishingShare = 0.25f;
static constexpr float LeastShadow = 8; // texels; so many small shadows aren't worth their time

void InstancedRenderer::SetMesh(Mesh* mesh) {
    _mesh = mesh;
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
    for (const Mat4& pose : _poses) {
        Vec3 place = pose.Point(center);
        float size = radius * pose.Direction(Vec3::Up).Length();
        if (!view.Sees(place, size)) continue;
        if (view.IsShadowMap() && size < LeastShadow * view.PixelAt(place)) continue;
        float left = (1 - Distance(place, view.viewer) / (size * VisibleSizes)) / VanishingShare;
        if (left >= 1)
            list.Add(*_mesh, *GetMaterial(), pose);
        else if (left > 0)
            list.Add(*_mesh, *GetMaterial(), pose * Mat4::Pose(Vec3::Zero, Quat::Identity, Vec3::One * left));
    }
}
