#include "engine/graphics/InstancedRenderer.h"
#include "engine/graphics/DrawList.h"

FIELDS(InstancedRenderer, _mesh, _distance)

void InstancedRenderer::SetMesh(Mesh* mesh) {
    _mesh = mesh;
    Moved();
}

void InstancedRenderer::SetPoses(std::vector<Mat4> poses) {
    _poses = std::move(poses);
    Moved();
}

void InstancedRenderer::Add(const Mat4& pose) {
    _poses.push_back(pose);
    Moved();
}

Bounds InstancedRenderer::GetBounds() const {
    Bounds bounds;
    if (_mesh)
        for (const Mat4& pose : _poses) bounds.Add(_mesh->GetBounds().Transformed(pose));
    return bounds;
}

void InstancedRenderer::Draw(DrawList& list) {
    const View& view = list.GetView();
    Vec3 center = _mesh->GetBounds().Center();
    float radius = _mesh->GetBounds().Extents().Length();
    for (const Mat4& pose : _poses) {
        Vec3 place = pose.Point(center);
        float scale = pose.Direction(Vec3::Up).Length();
        bool isNear = _distance <= 0 || (place - view.position).SqrLength() < _distance * _distance;
        if (isNear && view.Sees(place, radius * scale)) list.Add(*_mesh, *GetMaterial(), pose);
    }
}
