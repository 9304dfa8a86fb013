#include "engine/graphics/CoarseMesh.h"
#include "engine/core/Worker.h"
#include "engine/data/CacheFile.h"
#include "engine/graphics/MeshSimplifier.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <span>
#include <unordered_map>

// Add 1 whenever the same mesh gives other levels: the number is part of the keys of cached ones.
static constexpr uint64_t Version = 2;
static constexpr size_t FewestTriangles = 6;  // fewer don't show what a thing is
static constexpr size_t WorthCoarsening = 12; // triangles
static constexpr float FinestError = 1 / 400.0f,
                       ErrorGrowth = 1.6f; // of the mesh's radius; from level to level
static constexpr int MaxLevels = 14;
static constexpr float WorthKeeping = 0.75f; // part of the triangles of the level before
static constexpr float MostGrowth = 1.6f;    // of the leaves that stand for others
// Leaves that are shorter than so many errors of the level are four corners, and the shortest ones are three.
static constexpr float SimpleLeaf = 13, TinyLeaf = 4;
static constexpr float LeastWidening = 0.7f, MostWidening = 1.5f; // so that they cover as much as before
// Triangles share a corner if their normals and colors differ less. Normals may differ more on coarse levels, where
// single triangles are too small to be seen.
static constexpr float NormalTolerance = 4, MostNormalTolerance = 0.9f;
static constexpr int ColorTolerance = 60;

namespace {
// Triangles that hang together, like a leaf or a plank, as they are in the mesh.
struct Piece {
    Bounds bounds;
    float area = 0; // of one side
    bool isLeaf = false, isSheet = false;
    // For the distance: the stalk of a flat leaf, where it is widest on the left and right, and its end.
    std::array<MeshData::Vertex, 4> corners;
    float length = 0; // from the stalk to the end; 0 if it has no such corners
};

// Draws what a simplifier has left of a mesh. Leaves are simplified in a way of their own.
class LevelMaker {
public:
    LevelMaker(const MeshData& mesh, const MeshSimplifier& simplifier);
    void AppendTo(CoarseMesh& coarse, float error) const;

private:
    using Triangle = MeshSimplifier::Triangle;

    // The vertices of the mesh that say what the triangle's corners look like.
    std::span<const uint32_t, 3> Looks(const Triangle& triangle) const {
        return std::span<const uint32_t, 3>(&_mesh.indices[triangle.first], 3);
    }
    uint32_t PieceOf(const Triangle& triangle) const {
        return _pieceOf.empty() ? 0 : _pieceOf[triangle.first / 3];
    }
    void FindPieces();
    void FindLeafCorners();
    std::vector<float> ThinOut(float width) const;

    const MeshData& _mesh;
    const MeshSimplifier& _simplifier;
    // Each at the number of its first triangle; a single one if the mesh has no leaves.
    std::vector<Piece> _pieces{1};
    std::vector<uint32_t> _pieceOf; // each triangle of the mesh; empty if it has no leaves
};
} // namespace

static bool Sways(const MeshData::Vertex& vertex) { return vertex.uv.y > 0; }

LevelMaker::LevelMaker(const MeshData& mesh, const MeshSimplifier& simplifier)
    : _mesh(mesh), _simplifier(simplifier) {
    if (!std::ranges::any_of(mesh.vertices, Sways)) return;
    FindPieces();
    FindLeafCorners();
}

void LevelMaker::FindPieces() {
    const std::vector<Triangle>& triangles = _simplifier.Triangles();
    _pieceOf.resize(_mesh.indices.size() / 3);
    std::iota(_pieceOf.begin(), _pieceOf.end(), 0u);
    auto firstOf = [&](uint32_t triangle) {
        while (_pieceOf[triangle] != triangle) triangle = _pieceOf[triangle] = _pieceOf[_pieceOf[triangle]];
        return triangle;
    };
    std::unordered_map<uint64_t, uint32_t> edges;
    edges.reserve(triangles.size() * 2);
    for (const Triangle& triangle : triangles)
        for (size_t i = 0; i < 3; i++) {
            uint64_t a = triangle.points[i], b = triangle.points[(i + 1) % 3];
            auto number = static_cast<uint32_t>(triangle.first / 3);
            uint32_t neighbor =
                edges.try_emplace(std::min(a, b) << 32 | std::max(a, b), number).first->second;
            auto [first, second] = std::minmax({firstOf(number), firstOf(neighbor)});
            _pieceOf[second] = first;
        }
    for (uint32_t& piece : _pieceOf) piece = firstOf(piece);
    _pieces.resize(_pieceOf.size());
    for (const Triangle& triangle : triangles) {
        Piece& piece = _pieces[PieceOf(triangle)];
        std::array<Vec3, 3> places;
        for (size_t i = 0; i < 3; i++)
            piece.bounds.Add(places[i] = _simplifier.PositionOf(triangle.points[i]));
        for (uint32_t look : Looks(triangle)) piece.isLeaf |= Sways(_mesh.vertices[look]);
        piece.isSheet |= triangle.isAtRim;
        piece.area += Cross(places[1] - places[0], places[2] - places[0]).Length() / 4; // both sides count
    }
}

void LevelMaker::FindLeafCorners() {
    std::vector<std::vector<uint32_t>> looks(_pieces.size());
    for (const Triangle& triangle : _simplifier.Triangles()) {
        uint32_t number = PieceOf(triangle);
        if (const Piece& piece = _pieces[number]; piece.isLeaf && piece.isSheet)
            for (uint32_t look : Looks(triangle)) looks[number].push_back(look);
    }
    for (size_t i = 0; i < _pieces.size(); i++) {
        if (looks[i].empty()) continue;
        Piece& piece = _pieces[i];
        auto most = [&](auto&& value) {
            return _mesh.vertices[*std::ranges::max_element(
                looks[i], {}, [&](uint32_t look) { return value(_mesh.vertices[look]); })];
        };
        using Vertex = MeshData::Vertex;
        Vertex stalk = most([](const Vertex& v) { return -v.uv.y; }); // sways least
        Vertex end = most([&](const Vertex& v) { return Distance(v.position, stalk.position); });
        Vec3 along = (end.position - stalk.position).Normalized();
        auto aside = [&](const Vertex& v) {
            Vec3 way = v.position - stalk.position;
            return way - along * Dot(way, along);
        };
        Vertex left = most([&](const Vertex& v) { return aside(v).Length(); });
        Vertex right = most([&](const Vertex& v) {
            float ahead = std::abs(Dot(v.position - left.position, along)); // it should be opposite
            return Distance(aside(v), aside(left)) - ahead / 3;
        });
        Vec3 across = right.position - left.position;
        float area = (Cross(left.position - stalk.position, across).Length() +
                      Cross(left.position - end.position, across).Length()) /
                     2;
        if (area <= 0) continue;
        Vec3 wider = across * (std::clamp(piece.area / area, LeastWidening, MostWidening) - 1) / 2;
        left.position -= wider;
        right.position += wider;
        piece.corners = {stalk, left, right, end};
        piece.length = Distance(stalk.position, end.position);
    }
}

// Of leaves that are narrower than `width`, only some are drawn, and larger, so that a plant stays as dense as it is.
// Returns the scale of each piece; 0 if it isn't drawn.
std::vector<float> LevelMaker::ThinOut(float width) const {
    static constexpr float GoldenRatio = 0.618034f; // spreads the leaves that are drawn evenly over the plant
    std::vector<float> scales(_pieces.size(), 1.0f);
    float all = 0, drawn = 0, rank = 0;
    std::vector<size_t> thin;
    for (size_t i = 0; i < _pieces.size(); i++) {
        const Piece& piece = _pieces[i];
        if (!piece.isLeaf) continue;
        float share = piece.area / (2 * piece.bounds.Extents().Length() * width);
        if (share >= 1) continue;
        thin.push_back(i);
        scales[i] = rank <= share ? 1 : 0; // always the first
        rank = std::fmod(rank + GoldenRatio, 1.0f);
        all += piece.area;
        drawn += piece.area * scales[i];
    }
    for (size_t i : thin) scales[i] *= std::min(std::sqrt(all / std::max(drawn, 1e-9f)), MostGrowth);
    return scales;
}

static bool LooksLike(const MeshData::Vertex& a, const MeshData::Vertex& b, float leastCosine) {
    int difference =
        std::abs(a.color.r - b.color.r) + std::abs(a.color.g - b.color.g) + std::abs(a.color.b - b.color.b);
    return difference < ColorTolerance && a.uv.x == b.uv.x && Dot(a.normal, b.normal) > leastCosine;
}

// Both sides of a leaf, each with two triangles; or with one from the stalk to the end, if it is tiny.
static void AppendLeaf(CoarseMesh& coarse, size_t firstVertex, std::array<MeshData::Vertex, 4> corners,
                       bool isTiny) {
    static constexpr std::array<uint32_t, 6> Order = {2, 1, 3, 0, 1, 2};
    auto& [stalk, left, right, end] = corners;
    if (isTiny) {
        Vec3 toStalk = stalk.position - (left.position + right.position) / 2;
        left.position += toStalk;
        right.position += toStalk;
    }
    Vec3 across = right.position - left.position;
    end.normal = Cross(across, left.position - end.position).Normalized();
    stalk.normal = isTiny ? end.normal : Cross(left.position - stalk.position, across).Normalized();
    left.normal = right.normal = (stalk.normal + end.normal).Normalized();
    for (bool isBack : {false, true}) {
        auto first = static_cast<uint32_t>(firstVertex + coarse.vertices.size());
        for (MeshData::Vertex& corner : corners) {
            coarse.vertices.push_back(corner);
            corner.normal = -corner.normal;
        }
        size_t count = isTiny ? 3 : Order.size();
        for (size_t i = 0; i < count; i++)
            coarse.indices.push_back(first + Order[isBack ? count - 1 - i : i]);
    }
}

void LevelMaker::AppendTo(CoarseMesh& coarse, float error) const {
    std::vector<float> scales = ThinOut(error);
    auto isSimple = [&](const Piece& piece) { return piece.length > 0 && piece.length < SimpleLeaf * error; };
    float radius = _mesh.GetBounds().Extents().Length(),
          leastCosine = 1 - std::min(NormalTolerance * error / radius, MostNormalTolerance);
    std::unordered_multimap<uint64_t, uint32_t> known; // vertices at the points of each piece
    known.reserve(_simplifier.Triangles().size() * 2);
    for (const Triangle& triangle : _simplifier.Triangles()) {
        uint32_t number = PieceOf(triangle);
        const Piece& piece = _pieces[number];
        float scale = scales[number];
        if (scale == 0 || isSimple(piece)) continue;
        // What isn't scaled stays exactly where it is, so that pieces of ground fit together.
        Vec3 center = scale == 1 ? Vec3::Zero : piece.bounds.Center();
        for (size_t i = 0; i < 3; i++) {
            const MeshData::Vertex& look = _mesh.vertices[Looks(triangle)[i]];
            uint32_t point = triangle.points[i];
            uint64_t key = uint64_t{number} << 32 | point;
            auto [from, to] = known.equal_range(key);
            auto found = std::find_if(from, to, [&](auto& other) {
                return LooksLike(coarse.vertices[other.second], look, leastCosine);
            });
            if (found == to) {
                found = known.emplace(key, static_cast<uint32_t>(coarse.vertices.size()));
                coarse.vertices.push_back(look);
                coarse.vertices.back().position = center + (_simplifier.PositionOf(point) - center) * scale;
            }
            coarse.indices.push_back(static_cast<uint32_t>(_mesh.vertices.size()) + found->second);
        }
    }
    for (size_t i = 0; i < _pieces.size(); i++) {
        if (scales[i] == 0 || !isSimple(_pieces[i])) continue;
        auto corners = _pieces[i].corners;
        Vec3 center = _pieces[i].bounds.Center();
        for (MeshData::Vertex& corner : corners)
            corner.position = center + (corner.position - center) * scales[i];
        AppendLeaf(coarse, _mesh.vertices.size(), corners, _pieces[i].length < TinyLeaf * error);
    }
}

CoarseMesh::CoarseMesh(const MeshData& mesh) {
    size_t before = mesh.indices.size() / 3;
    if (before < WorthCoarsening) return;
    MeshSimplifier simplifier(mesh);
    LevelMaker maker(mesh, simplifier);
    float error = mesh.GetBounds().Extents().Length() * FinestError;
    for (int level = 0; level < MaxLevels && before >= WorthCoarsening; level++, error *= ErrorGrowth) {
        simplifier.Simplify(error);
        size_t first = indices.size(), firstVertex = vertices.size();
        maker.AppendTo(*this, error);
        size_t now = (indices.size() - first) / 3;
        if (now >= FewestTriangles && static_cast<float>(now) <= static_cast<float>(before) * WorthKeeping) {
            levels.push_back({first, indices.size() - first, error});
            before = now;
        } else {
            indices.resize(first);
            vertices.resize(firstVertex);
        }
    }
}

template<class File> static void Exchange(File& file, CoarseMesh& coarse) {
    file.Items(coarse.vertices);
    file.Items(coarse.indices);
    file.Items(coarse.levels);
}

template<class T> static std::string_view Bytes(const std::vector<T>& items) {
    return {reinterpret_cast<const char*>(items.data()), items.size() * sizeof(T)};
}

void CoarseMesh::Order::Do() {
    // Others wait for the end, whatever it is. A mesh whose levels can't be made is always drawn whole.
    struct End {
        Order& order;
        ~End() {
            order.isDone = true;
            order.isDone.notify_all();
        }
    } end{*this};
    if (isModel) {
        uint64_t key = HashBytes(Bytes(mesh->vertices), HashBytes(Bytes(mesh->indices), Version));
        result = Cached("coarse", key, [&] { return CoarseMesh(*mesh); });
    } else {
        result = CoarseMesh(*mesh);
    }
}

std::shared_ptr<CoarseMesh::Order> CoarseMesh::Make(std::shared_ptr<const MeshData> mesh, bool isModel) {
    static Worker worker;
    auto order = std::make_shared<Order>();
    order->mesh = std::move(mesh);
    order->isModel = isModel;
    worker.Add([order] { order->Do(); });
    return order;
}
