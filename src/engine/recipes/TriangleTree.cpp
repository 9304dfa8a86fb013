/*
 * Builds a tree of nested boxes over a mesh's triangles and walks it with rays. The constructor
 * copies the triangles and Build sorts them in place, so that every node covers one unbroken range
 * of them. Nodes are appended parent first, then the whole first half, then the second. Find and
 * IsBlocked share Walk and differ only in the callback: one narrows the distance with every hit,
 * the other stops at the first front side.
 */
#include "engine/recipes/TriangleTree.h"
#include "engine/media/MeshData.h"
#include <algorithm>

static constexpr uint32_t LeafSize = 4;
static constexpr int MaxDepth = 60;

TriangleTree::TriangleTree(const MeshData& mesh) {
    _triangles.reserve(mesh.indices.size() / 3);
    // One or two indices left over at the end are ignored. `i / 3` keeps the triangle's number in
    // the mesh, as Build changes the order.
    for (uint32_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        Vec3 a = mesh.vertices[mesh.indices[i]].position;
        _triangles.push_back({a, mesh.vertices[mesh.indices[i + 1]].position - a,
                              mesh.vertices[mesh.indices[i + 2]].position - a, i / 3});
    }
    if (!_triangles.empty()) Build(0, static_cast<uint32_t>(_triangles.size()), 0);
}

// Half the surface, which is enough for comparing costs: 1 x 2 x 3 gives 2 + 6 + 3 = 11 of 22.
static float Surface(const Bounds& box) {
    Vec3 size = box.max - box.min;
    return size.x * size.y + size.y * size.z + size.z * size.x;
}

void TriangleTree::Build(uint32_t first, uint32_t count, int depth) {
    // An index and not a reference, because the calls below grow `_nodes` and may move it.
    size_t index = _nodes.size();
    _nodes.push_back({{}, first, count});
    Bounds all, centers;
    auto add = [](Bounds& box, const Triangle& t) {
        for (Vec3 p : {t.corner, t.corner + t.toSecond, t.corner + t.toThird}) box.Add(p);
    };
    auto center = [](const Triangle& t) { return t.corner + (t.toSecond + t.toThird) / 3; };
    for (uint32_t i = first; i < first + count; i++) {
        add(all, _triangles[i]);
        centers.Add(center(_triangles[i]));
    }
    _nodes[index].bounds = all;
    Vec3 size = centers.max - centers.min;
    float Vec3::*axis = size.x > size.y && size.x > size.z ? &Vec3::x : size.y > size.z ? &Vec3::y : &Vec3::z;
    // If all centers coincide there is nothing to split, and slotOf would divide by zero. Such a
    // leaf, or one at MaxDepth, can hold more than LeafSize triangles.
    if (count <= LeafSize || size.*axis <= 0 || depth == MaxDepth) return;

    // Splits at the place with the lowest cost: each half costs its number of triangles times its surface, since a ray
    // hits a larger half more often.
    static constexpr int slots = 16;
    struct {
        Bounds box;
        uint32_t count = 0;
    } slot[slots];
    // With centers from 2 to 10, a center at 5 gets slot 3 / 8 * 16 = 6. The one at 10 would get
    // 16 and is held at 15.
    auto slotOf = [&](const Triangle& t) {
        return std::min(static_cast<int>((center(t).*axis - centers.min.*axis) / (size.*axis) * slots),
                        slots - 1);
    };
    for (uint32_t i = first; i < first + count; i++) {
        add(slot[slotOf(_triangles[i])].box, _triangles[i]);
        slot[slotOf(_triangles[i])].count++;
    }
    // The lowest center is in slot 0 and the highest in slot 15, so even this first split leaves
    // no half empty. An empty half would have a count of 0, which marks an inner node.
    int best = 1;
    float least = std::numeric_limits<float>::max();
    for (int split = 1; split < slots; split++) {
        Bounds low, high;
        uint32_t below = 0;
        for (int i = 0; i < slots; i++) {
            if (slot[i].count > 0) (i < split ? low : high).Add(slot[i].box);
            below += i < split ? slot[i].count : 0;
        }
        if (below == 0 || below == count) continue;
        float cost =
            Surface(low) * static_cast<float>(below) + Surface(high) * static_cast<float>(count - below);
        if (cost < least) {
            least = cost;
            best = split;
        }
    }
    auto begin = _triangles.begin() + first;
    auto middle = std::partition(begin, begin + count, [&](const Triangle& t) { return slotOf(t) < best; });
    auto below = static_cast<uint32_t>(middle - begin);
    Build(first, below, depth + 1);
    // The first half is complete, so the next node appended is the second child. Its index has to
    // be taken before the second Build.
    _nodes[index].first = static_cast<uint32_t>(_nodes.size());
    _nodes[index].count = 0;
    Build(first + below, count - below, depth + 1);
}

// The distance at which the ray enters a box, or the largest number if the ray misses the box.
static inline float Enter(const Bounds& box, Vec3 from, Vec3 inverse, float distance) {
    // Each axis gives the stretch of the ray between two sides of the box, and the ray is inside
    // where all three overlap. A start within the box gives 0.
    Vec3 a = box.min - from, b = box.max - from;
    float x0 = a.x * inverse.x, x1 = b.x * inverse.x, y0 = a.y * inverse.y, y1 = b.y * inverse.y,
          z0 = a.z * inverse.z, z1 = b.z * inverse.z;
    float enter = std::max(std::max(std::min(x0, x1), std::min(y0, y1)), std::max(std::min(z0, z1), 0.0f));
    float leave =
        std::min(std::min(std::max(x0, x1), std::max(y0, y1)), std::min(std::max(z0, z1), distance));
    // Equality counts as a hit, since the box of a flat piece of ground has no thickness.
    return enter <= leave ? enter : std::numeric_limits<float>::max();
}

// Visits the triangles that the ray hits within `distance`, nearer boxes first, until `visit` says stop.
template<class Visit> void TriangleTree::Walk(Vec3 from, Vec3 direction, float& distance, Visit visit) const {
    constexpr float none = std::numeric_limits<float>::max();
    // A direction of 0 becomes 1e12 instead of infinity, which times 0 would not be a number.
    auto inverse = [](float v) { return 1 / (std::abs(v) > 1e-12f ? v : 1e-12f); };
    Vec3 over{inverse(direction.x), inverse(direction.y), inverse(direction.z)};
    struct {
        uint32_t node;
        float enter;
    } stack[MaxDepth + 2];
    // Inner nodes lie at depths 0 to 59 and each adds at most one entry on balance, so 61 is the
    // most the stack holds.
    int depth = 0;
    if (!_nodes.empty()) stack[depth++] = {0, Enter(_nodes[0].bounds, from, over, distance)};
    while (depth > 0) {
        auto [index, enter] = stack[--depth];
        // `distance` may have shrunk since this box was put on the stack.
        if (enter > distance) continue;
        const Node& node = _nodes[index];
        if (node.count == 0) {
            uint32_t near = index + 1, far = node.first;
            float nearEnter = Enter(_nodes[near].bounds, from, over, distance),
                  farEnter = Enter(_nodes[far].bounds, from, over, distance);
            if (farEnter < nearEnter) {
                std::swap(near, far);
                std::swap(nearEnter, farEnter);
            }
            // The farther child goes in first, so that the nearer one is taken out first and can
            // rule it out.
            if (farEnter < none) stack[depth++] = {far, farEnter};
            if (nearEnter < none) stack[depth++] = {near, nearEnter};
            continue;
        }
        for (uint32_t i = node.first; i < node.first + node.count; i++) {
            const Triangle& t = _triangles[i];
            Vec3 across = Cross(direction, t.toThird);
            // Positive if the ray comes against the normal, toSecond x toThird; near 0 if it runs
            // along the triangle.
            float facing = Dot(t.toSecond, across);
            if (std::abs(facing) < 1e-14f) continue;
            Vec3 offset = from - t.corner;
            float u = Dot(offset, across) / facing;
            if (u < 0 || u > 1) continue;
            Vec3 other = Cross(offset, t.toSecond);
            float v = Dot(direction, other) / facing, at = Dot(t.toThird, other) / facing;
            // `at` counts in lengths of `direction`. Of two hits equally far away, the first one
            // visited stays.
            if (v < 0 || u + v > 1 || at <= 0 || at >= distance) continue;
            if (visit(Hit{at, t.index, u, v}, facing)) return;
        }
    }
}

bool TriangleTree::Find(Vec3 from, Vec3 direction, Hit& hit) const {
    bool found = false;
    float distance = hit.distance;
    Walk(from, direction, distance, [&](const Hit& nearer, float) {
        hit = nearer;
        distance = nearer.distance;
        found = true;
        // Goes on, because boxes overlap and a later one can still hold a nearer triangle.
        return false;
    });
    return found;
}

bool TriangleTree::IsBlocked(Vec3 from, Vec3 direction, float distance) const {
    bool blocked = false;
    Walk(from, direction, distance, [&](const Hit&, float facing) { return blocked = facing > 0; });
    return blocked;
}
