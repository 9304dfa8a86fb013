#include "engine/ui/ScreenMesh.h"

void ScreenMesh::Clear() {
    _vertices.clear();
    _parts.clear();
}

std::span<QuadVertex> ScreenMesh::Add(const ScreenLook& look, size_t quads, const Rect& clip) {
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
