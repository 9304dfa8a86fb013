#include "engine/ui/MeshJoiner.h"

static constexpr Rect Nowhere{{1e9f, 1e9f}, {-1e9f, -1e9f}};

static bool Overlap(const Rect& a, const Rect& b) {
    return a.min.x < b.max.x && b.min.x < a.max.x && a.min.y < b.max.y && b.min.y < a.max.y;
}

static void Extend(Rect& area, const Rect& by) { area = {Min(area.min, by.min), Max(area.max, by.max)}; }

void MeshJoiner::Add(const ScreenMesh& mesh, const Mat4& pose, float alpha, const Rect& clip) {
    size_t first = _vertices.size();
    _vertices.insert(_vertices.end(), mesh.Vertices().begin(), mesh.Vertices().end());
    for (const ScreenPart& part : mesh.Parts()) {
        Piece piece{Nowhere, static_cast<uint32_t>(first), part.quads, None};
        for (QuadVertex& vertex : std::span(_vertices).subspan(first, part.quads * 4)) {
            vertex.position = pose.Point(vertex.position);
            vertex.color.a = static_cast<uint8_t>(static_cast<float>(vertex.color.a) * alpha + 0.5f);
            Vec2 at{vertex.position.x, vertex.position.y};
            Extend(piece.area, {at, at});
        }
        first += part.quads * 4;
        Layer& layer = FindLayer(part.look, clip, piece.area);
        auto number = static_cast<uint32_t>(_pieces.size());
        (layer.firstPiece == None ? layer.firstPiece : _pieces[layer.lastPiece].next) = number;
        layer.lastPiece = number;
        layer.quads += part.quads;
        Extend(layer.area, piece.area);
        _pieces.push_back(piece);
    }
}

bool MeshJoiner::IsCovered(const Layer& layer, const Rect& area) const {
    if (!Overlap(layer.area, area)) return false;
    for (uint32_t i = layer.firstPiece; i != None; i = _pieces[i].next)
        if (Overlap(_pieces[i].area, area)) return true;
    return false;
}

// Returns the last layer with the same look, unless a later layer already covers the area; then a new layer.
MeshJoiner::Layer& MeshJoiner::FindLayer(const ScreenLook& look, const Rect& clip, const Rect& area) {
    for (size_t i = _layers.size(); i-- > 0;) {
        Layer& layer = _layers[i];
        if (layer.look == look && layer.clip == clip) return layer;
        if (IsCovered(layer, area)) break;
    }
    return _layers.emplace_back(Layer{look, clip, Nowhere, None, None, 0});
}

void MeshJoiner::Finish(ScreenMesh& mesh) {
    mesh.Clear();
    for (const Layer& layer : _layers) {
        auto to = mesh.Add(layer.look, layer.quads, layer.clip).begin();
        for (uint32_t i = layer.firstPiece; i != None; i = _pieces[i].next)
            to = std::copy_n(_vertices.begin() + _pieces[i].first, _pieces[i].quads * 4, to);
    }
    _vertices.clear();
    _pieces.clear();
    _layers.clear();
}
