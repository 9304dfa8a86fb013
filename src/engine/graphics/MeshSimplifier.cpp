#include "engine/graphics/MeshSimplifier.h"
#include <algorithm>
#include <string_view>
#include <unordered_map>

static constexpr int Rounds = 6; // the cheapest points go first
static constexpr double BorderWeight = 200, RimWeight = 0.3;
static constexpr float ColorWeight = 2;

// Vertices are one point if they always stay together: hands that touch each other in the mesh can be far apart later.
MeshSimplifier::MeshSimplifier(const MeshData& mesh) {
    struct Place {
        Vec3 position;
        uint8_t bones[4], weights[4];
    };
    std::unordered_map<std::string_view, uint32_t> known;
    std::vector<Place> places(mesh.vertices.size());
    std::vector<uint32_t> pointOf;
    for (size_t i = 0; i < mesh.vertices.size(); i++) {
        const MeshData::Vertex& vertex = mesh.vertices[i];
        places[i].position = vertex.position + Vec3{}; // no negative zeros
        std::ranges::copy(vertex.bones, places[i].bones);
        std::ranges::copy(vertex.weights, places[i].weights);
        std::string_view bytes(reinterpret_cast<const char*>(&places[i]), sizeof(Place));
        auto [found, isNew] = known.try_emplace(bytes, static_cast<uint32_t>(_points.size()));
        auto part = [](uint8_t v) { return static_cast<float>(v) / 255; };
        if (isNew)
            _points.push_back(
                {vertex.position, {part(vertex.color.r), part(vertex.color.g), part(vertex.color.b)}});
        pointOf.push_back(found->second);
    }
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const uint32_t* corner = &mesh.indices[i];
        Triangle triangle{{pointOf[corner[0]], pointOf[corner[1]], pointOf[corner[2]]}, i};
        triangle.normal = NormalOf(triangle);
        if (triangle.normal != Vec3::Zero) _triangles.push_back(triangle);
    }
    FindPlanes();
}

Vec3 MeshSimplifier::NormalOf(const Triangle& triangle) const {
    const auto& [a, b, c] = triangle.points;
    Vec3 normal = Cross(_points[b].position - _points[a].position, _points[c].position - _points[a].position);
    float length = normal.Length();
    return length > 0 ? normal / length : Vec3::Zero;
}

void MeshSimplifier::FindPlanes() {
    struct Edge {
        int count = 0;
        Vec3 normals;
        // The edge of a sheet that has triangles on both sides.
        bool IsRim() const { return count == 2 && normals.SqrLength() < 0.1f; }
    };
    std::unordered_map<uint64_t, Edge> edges;
    auto edgeOf = [&](const Triangle& triangle, size_t i) -> Edge& {
        uint64_t a = triangle.points[i], b = triangle.points[(i + 1) % 3];
        return edges[std::min(a, b) << 32 | std::max(a, b)];
    };
    for (const Triangle& triangle : _triangles)
        for (size_t i = 0; i < 3; i++) {
            Edge& edge = edgeOf(triangle, i);
            edge.count++;
            edge.normals += triangle.normal;
            Point& point = _points[triangle.points[i]];
            point.planes.AddPlane(triangle.normal, point.position, 1);
        }
    for (Triangle& triangle : _triangles)
        for (size_t i = 0; i < 3; i++) {
            const Edge& edge = edgeOf(triangle, i);
            // Borders keep their shape as if walls stood on them. Pieces of ground must go on fitting together.
            double weight = edge.count == 1 ? BorderWeight : edge.IsRim() ? RimWeight : 0;
            if (weight == 0) continue;
            triangle.isAtRim |= edge.IsRim();
            Point &a = _points[triangle.points[i]], &b = _points[triangle.points[(i + 1) % 3]];
            Vec3 wall = Cross(triangle.normal, b.position - a.position).Normalized();
            a.planes.AddPlane(wall, a.position, weight);
            b.planes.AddPlane(wall, a.position, weight);
        }
}

void MeshSimplifier::FindCorners() {
    std::erase_if(_triangles, [](const Triangle& triangle) { return triangle.isGone; });
    for (Point& point : _points) point.count = 0;
    for (const Triangle& triangle : _triangles)
        for (uint32_t point : triangle.points) _points[point].count++;
    uint32_t first = 0;
    for (Point& point : _points) {
        point.first = first;
        first += point.count;
        point.count = 0;
    }
    _corners.resize(first);
    for (uint32_t i = 0; i < _triangles.size(); i++)
        for (uint32_t index : _triangles[i].points) {
            Point& point = _points[index];
            _corners[point.first + point.count++] = i;
        }
    _touched.assign(_points.size(), false);
}

// Whether a triangle around the point would turn over, or nearly vanish, if the point went there.
bool MeshSimplifier::Flips(uint32_t point, uint32_t other, Vec3 place) const {
    for (uint32_t i = 0; i < _points[point].count; i++) {
        const Triangle& triangle = _triangles[_corners[_points[point].first + i]];
        size_t at = 0;
        while (triangle.points[at] != point) at++;
        uint32_t b = triangle.points[(at + 1) % 3], c = triangle.points[(at + 2) % 3];
        if (triangle.isGone || b == other || c == other) continue;
        Vec3 toB = (_points[b].position - place).Normalized(),
             toC = (_points[c].position - place).Normalized();
        Vec3 up = Cross(toB, toC);
        if (Dot(up, triangle.normal) < std::max(0.3f * up.Length(), 0.01f)) return true;
    }
    return false;
}

bool MeshSimplifier::Merge(uint32_t to, uint32_t from, double limit) {
    Point &a = _points[to], &b = _points[from];
    Quadric planes = a.planes;
    planes.Add(b.planes);
    Vec3 place = a.position;
    double least = planes.At(place);
    for (Vec3 other : {b.position, (a.position + b.position) * 0.5f})
        if (double error = planes.At(other); error < least) {
            least = error;
            place = other;
        }
    // A color in the wrong place counts as an error like a wrong shape.
    float moved = Distance(a.color, b.color) * Distance(a.position, b.position) * ColorWeight;
    least += moved * moved;
    if (least > limit || Flips(to, from, place) || Flips(from, to, place)) return false;
    a.position = place;
    a.planes = planes;
    for (uint32_t i = 0; i < b.count; i++) {
        Triangle& triangle = _triangles[_corners[b.first + i]];
        for (uint32_t& point : triangle.points) {
            triangle.isGone |= point == to;
            if (point == from) point = to;
        }
    }
    return true;
}

void MeshSimplifier::Round(double limit) {
    FindCorners();
    for (size_t t = 0; t < _triangles.size(); t++)
        for (size_t i = 0; i < 3 && !_triangles[t].isGone; i++) {
            uint32_t a = _triangles[t].points[i], b = _triangles[t].points[(i + 1) % 3];
            if (_touched[a] || _touched[b] || !Merge(a, b, limit)) continue;
            // The triangles around both points have changed, so their points wait for the next round.
            for (uint32_t point : {a, b})
                for (uint32_t c = 0; c < _points[point].count; c++)
                    for (uint32_t near : _triangles[_corners[_points[point].first + c]].points)
                        _touched[near] = true;
        }
    FindCorners();
    for (Triangle& triangle : _triangles) triangle.normal = NormalOf(triangle);
}

void MeshSimplifier::Simplify(float error) {
    for (int round = 1; round <= Rounds; round++) {
        double part = static_cast<double>(error) * round / Rounds;
        Round(part * part);
    }
}
