#include "engine/ui/ScreenMesh.h"

void ScreenMesh::Clear() {
    _vertices.clear();
    _parts.clear();
}

std::span<ScreenVertex> ScreenMesh::Add(const ScreenLook& look, size_t quads, const Rect& clip) {
    if (_parts.empty() || _parts.back().look != look || _parts.back().clip != clip)
        _parts.push_back({look, clip});
    _parts.back().quads += static_cast<uint32_t>(quads);
    _vertices.resize(_vertices.size() + quads * 4);
    return std::span(_vertices).last(quads * 4);
}

void ScreenMesh::AddQuad(const ScreenLook& look, const Rect& place, const Rect& uv, Pixel color) {
    auto quad = Add(look);
    quad[0] = {{place.min.x, place.min.y, 0}, {uv.min.x, uv.min.y}, color};
    quad[1] = {{place.min.x, place.max.y, 0}, {uv.min.x, uv.max.y}, color};
    quad[2] = {{place.max.x, place.max.y, 0}, {uv.max.x, uv.max.y}, color};
    quad[3] = {{place.max.x, place.min.y, 0}, {uv.max.x, uv.min.y}, color};
}

void ScreenMesh::Append(const ScreenMesh& mesh, const Mat4& pose, float alpha, const Rect& clip) {
    const ScreenVertex* from = mesh._vertices.data();
    for (const ScreenPart& part : mesh._parts) {
        for (ScreenVertex& to : Add(part.look, part.quads, clip)) {
            to = *from++;
            to.position = pose.Point(to.position);
            to.color.a = static_cast<uint8_t>(static_cast<float>(to.color.a) * alpha + 0.5f);
        }
    }
}
