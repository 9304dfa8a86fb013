#include "engine/graphics/CoarseMesh.h"
#include "engine/data/CacheFile.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <numeric>
#include <thread>
#include <unordered_map>

// Add 1 whenever the same mesh gives other levels: the number is part of the keys of cached ones.
static constexpr uint64_t Version = 2;
static constexpr size_t FewestTriangles = 6;  // fewer don't show what a thing is
static constexpr size_t WorthCoarsening = 12; // triangles
static constexpr float FinestError = 1 / 400.0f,
                       ErrorGrowth = 1.6f; // of the mesh's radius; from level to level
static constexpr int MaxLevels = 14;
static constexpr float WorthKeeping = 0.75f; // part of the triangles of the level before
static constexpr int Rounds = 6;             // the cheapest points go first
static constexpr double BorderWeight = 200, RimWeight = 0.3;
static constexpr float ColorWeight = 2;
static constexpr float MostGrowth = 1.6f; // of the leaves that stand for others
// Leaves that are shorter than so many errors of the level are four corners, and the shortest ones are three.
static constexpr float SimpleLeaf = 13, TinyLeaf = 4;
static constexpr float LeastWidening = 0.7f, MostWidening = 1.5f; // so that they cover as much as before
// Triangles share a corner if their normals and colors differ less. Normals may differ more on coarse levels, where
// single triangles are too small to be seen.
static constexpr float NormalTolerance = 4, MostNormalTolerance = 0.9f;
static constexpr int ColorTolerance = 60;

namespace {
// The sum of squared distances to some planes, as a function of the place.
struct Quadric {
    std::array<double, 10> m{}; // xx xy xz xw yy yz yw zz zw ww

    void AddPlane(Vec3 normal, Vec3 point, double weight) {
        double x = normal.x, y = normal.y, z = normal.z, w = -double{Dot(normal, point)};
        double terms[] = {x * x, x * y, x * z, x * w, y * y, y * z, y * w, z * z, z * w, w * w};
        for (size_t i = 0; i < m.size(); i++) m[i] += terms[i] * weight;
    }
    void Add(const Quadric& other) {
        for (size_t i = 0; i < m.size(); i++) m[i] += other.m[i];
    }
    double At(Vec3 p) const {
        double x = p.x, y = p.y, z = p.z;
        return x * (m[0] * x + 2 * (m[1] * y + m[2] * z + m[3])) + y * (m[4] * y + 2 * (m[5] * z + m[6])) +
               z * (m[7] * z + 2 * m[8]) + m[9];
    }
};

// Takes points away where the surface hardly changes without them.
class Simplifier {
public:
    explicit Simplifier(const MeshData& mesh);
    void Simplify(float error);
    void AppendTo(CoarseMesh& coarse, float error) const;

private:
    struct Point {
        Vec3 position, color;
        Quadric planes;
        uint32_t first = 0, count = 0; // of its corners
    };
    struct Triangle {
        std::array<uint32_t, 3> points;
        std::array<uint32_t, 3> looks; // vertices of the mesh that say what its corners look like
        Vec3 normal;
        uint32_t piece = 0;
        bool isGone = false;
    };
    // Triangles that hang together, like a leaf or a plank, as they are in the mesh.
    struct Piece {
        Bounds bounds;
        float area = 0; // of one side
        bool isLeaf = false, isSheet = false;
        // For the distance: the stalk of a flat leaf, where it is widest on the left and right, and its end.
        std::array<MeshData::Vertex, 4> corners;
        float length = 0; // from the stalk to the end; 0 if it has no such corners
    };

    Vec3 NormalOf(const Triangle& triangle) const;
    void FindPlanes();
    void FindCorners();
    void Round(double limit);
    bool Merge(uint32_t to, uint32_t from, double limit);
    bool Flips(uint32_t point, uint32_t other, Vec3 place) const;
    void FindPieces();
    void FindLeafCorners();
    std::vector<float> ThinOut(float width) const;

    const MeshData& _mesh;
    std::vector<Point> _points;
    std::vector<Triangle> _triangles;
    // Each at the number of its first triangle; a single one if the mesh has no leaves.
    std::vector<Piece> _pieces{1};
    std::vector<uint32_t> _corners; // triangles around each point
    std::vector<bool> _touched;     // points that are done for this round
};
} // namespace

static bool Sways(const MeshData::Vertex& vertex) { return vertex.uv.y > 0; }

// Vertices are one point if they always stay together: hands that touch each other in the mesh can be far apart later.
Simplifier::Simplifier(const MeshData& mesh) : _mesh(mesh) {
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
        Triangle triangle{{pointOf[corner[0]], pointOf[corner[1]], pointOf[corner[2]]},
                          {corner[0], corner[1], corner[2]}};
        triangle.normal = NormalOf(triangle);
        if (triangle.normal != Vec3::Zero) _triangles.push_back(triangle);
    }
    bool hasLeaves = std::ranges::any_of(mesh.vertices, Sways);
    if (hasLeaves) FindPieces();
    FindPlanes();
    if (hasLeaves) FindLeafCorners();
}

Vec3 Simplifier::NormalOf(const Triangle& triangle) const {
    const auto& [a, b, c] = triangle.points;
    Vec3 normal = Cross(_points[b].position - _points[a].position, _points[c].position - _points[a].position);
    float length = normal.Length();
    return length > 0 ? normal / length : Vec3::Zero;
}

void Simplifier::FindPlanes() {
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
    for (const Triangle& triangle : _triangles)
        for (size_t i = 0; i < 3; i++) {
            const Edge& edge = edgeOf(triangle, i);
            // Borders keep their shape as if walls stood on them. Pieces of ground must go on fitting together.
            double weight = edge.count == 1 ? BorderWeight : edge.IsRim() ? RimWeight : 0;
            if (weight == 0) continue;
            _pieces[triangle.piece].isSheet |= edge.IsRim();
            Point &a = _points[triangle.points[i]], &b = _points[triangle.points[(i + 1) % 3]];
            Vec3 wall = Cross(triangle.normal, b.position - a.position).Normalized();
            a.planes.AddPlane(wall, a.position, weight);
            b.planes.AddPlane(wall, a.position, weight);
        }
}

void Simplifier::FindCorners() {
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
bool Simplifier::Flips(uint32_t point, uint32_t other, Vec3 place) const {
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

bool Simplifier::Merge(uint32_t to, uint32_t from, double limit) {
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

void Simplifier::Round(double limit) {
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

void Simplifier::Simplify(float error) {
    for (int round = 1; round <= Rounds; round++) {
        double part = static_cast<double>(error) * round / Rounds;
        Round(part * part);
    }
}

void Simplifier::FindPieces() {
    std::vector<uint32_t> before(_triangles.size());
    std::iota(before.begin(), before.end(), 0u);
    auto pieceOf = [&](uint32_t triangle) {
        while (before[triangle] != triangle) triangle = before[triangle] = before[before[triangle]];
        return triangle;
    };
    std::unordered_map<uint64_t, uint32_t> edges;
    edges.reserve(_triangles.size() * 2);
    for (uint32_t t = 0; t < _triangles.size(); t++)
        for (size_t i = 0; i < 3; i++) {
            uint64_t a = _triangles[t].points[i], b = _triangles[t].points[(i + 1) % 3];
            uint32_t neighbor = edges.try_emplace(std::min(a, b) << 32 | std::max(a, b), t).first->second;
            auto [first, second] = std::minmax(pieceOf(t), pieceOf(neighbor));
            before[second] = first;
        }
    _pieces.resize(_triangles.size());
    for (uint32_t t = 0; t < _triangles.size(); t++) {
        Triangle& triangle = _triangles[t];
        triangle.piece = pieceOf(t);
        Piece& piece = _pieces[triangle.piece];
        const auto& [a, b, c] = triangle.points;
        for (uint32_t point : triangle.points) piece.bounds.Add(_points[point].position);
        for (uint32_t look : triangle.looks) piece.isLeaf |= Sways(_mesh.vertices[look]);
        piece.area +=
            Cross(_points[b].position - _points[a].position, _points[c].position - _points[a].position)
                .Length() /
            4; // both sides count
    }
}

void Simplifier::FindLeafCorners() {
    std::vector<std::vector<uint32_t>> looks(_pieces.size());
    for (const Triangle& triangle : _triangles)
        if (const Piece& piece = _pieces[triangle.piece]; piece.isLeaf && piece.isSheet)
            for (uint32_t look : triangle.looks) looks[triangle.piece].push_back(look);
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
std::vector<float> Simplifier::ThinOut(float width) const {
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

void Simplifier::AppendTo(CoarseMesh& coarse, float error) const {
    std::vector<float> scales = ThinOut(error);
    auto isSimple = [&](const Piece& piece) { return piece.length > 0 && piece.length < SimpleLeaf * error; };
    float radius = _mesh.GetBounds().Extents().Length(),
          leastCosine = 1 - std::min(NormalTolerance * error / radius, MostNormalTolerance);
    std::unordered_multimap<uint64_t, uint32_t> known; // vertices at the points of each piece
    known.reserve(_triangles.size() * 2);
    for (const Triangle& triangle : _triangles) {
        const Piece& piece = _pieces[triangle.piece];
        float scale = scales[triangle.piece];
        if (scale == 0 || isSimple(piece)) continue;
        // What isn't scaled stays exactly where it is, so that pieces of ground fit together.
        Vec3 center = scale == 1 ? Vec3::Zero : piece.bounds.Center();
        for (size_t i = 0; i < 3; i++) {
            const MeshData::Vertex& look = _mesh.vertices[triangle.looks[i]];
            uint32_t point = triangle.points[i];
            uint64_t key = uint64_t{triangle.piece} << 32 | point;
            auto [from, to] = known.equal_range(key);
            auto found = std::find_if(from, to, [&](auto& other) {
                return LooksLike(coarse.vertices[other.second], look, leastCosine);
            });
            if (found == to) {
                found = known.emplace(key, static_cast<uint32_t>(coarse.vertices.size()));
                coarse.vertices.push_back(look);
                coarse.vertices.back().position = center + (_points[point].position - center) * scale;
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
    Simplifier simplifier(mesh);
    float error = mesh.GetBounds().Extents().Length() * FinestError;
    for (int level = 0; level < MaxLevels && before >= WorthCoarsening; level++, error *= ErrorGrowth) {
        simplifier.Simplify(error);
        size_t first = indices.size(), firstVertex = vertices.size();
        simplifier.AppendTo(*this, error);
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
    if (isModel) {
        uint64_t key = HashBytes(Bytes(mesh->vertices), HashBytes(Bytes(mesh->indices), Version));
        result = Cached("coarse", key, [&] { return CoarseMesh(*mesh); });
    } else {
        result = CoarseMesh(*mesh);
    }
    isDone = true;
    isDone.notify_all();
}

// ---- In the background

namespace {
class CoarseMaker {
public:
    ~CoarseMaker() {
        {
            std::lock_guard lock(_mutex);
            _isEnding = true;
        }
        _changed.notify_one();
        if (_thread.joinable()) _thread.join();
    }

    void Add(std::shared_ptr<CoarseMesh::Order> order) {
        std::lock_guard lock(_mutex);
        if (!_thread.joinable()) _thread = std::thread(&CoarseMaker::Run, this);
        _orders.push_back(std::move(order));
        _changed.notify_one();
    }

private:
    void Run() {
        std::unique_lock lock(_mutex);
        for (;;) {
            _changed.wait(lock, [&] { return _isEnding || !_orders.empty(); });
            if (_isEnding) return;
            auto order = std::move(_orders.front());
            _orders.pop_front();
            lock.unlock();
            order->Do();
            lock.lock();
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<std::shared_ptr<CoarseMesh::Order>> _orders;
    bool _isEnding = false;
    std::thread _thread; // started by the first order
};
} // namespace

std::shared_ptr<CoarseMesh::Order> CoarseMesh::Make(std::shared_ptr<const MeshData> mesh, bool isModel) {
    static CoarseMaker maker;
    auto order = std::make_shared<Order>();
    order->mesh = std::move(mesh);
    order->isModel = isModel;
    maker.Add(order);
    return order;
}
