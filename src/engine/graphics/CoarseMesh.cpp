#include "engine/graphics/CoarseMesh.h"
#include "engine/math/Math.h"
#include <unordered_map>
#include <unordered_set>

// For each vertex its cell, numbered as they come, and for each cell the middle of its points. Bones don't share cells.
static std::vector<uint32_t> FindCells(const MeshData& mesh, float size, std::vector<Vec3>& middles) {
    std::unordered_map<uint64_t, uint32_t> known;
    std::vector<uint32_t> cells;
    std::vector<float> counts;
    auto step = [&](float v) {
        return static_cast<uint64_t>(ToInt(std::floor(v / size)) + (1 << 17)) & 0x3FFFF;
    };
    for (const MeshData::Vertex& vertex : mesh.vertices) {
        Vec3 p = vertex.position;
        uint64_t key = uint64_t{vertex.bones[0]} << 54 | step(p.x) << 36 | step(p.y) << 18 | step(p.z);
        auto [found, isNew] = known.try_emplace(key, static_cast<uint32_t>(middles.size()));
        if (isNew) {
            middles.emplace_back();
            counts.push_back(0);
        }
        cells.push_back(found->second);
        middles[found->second] += p;
        counts[found->second]++;
    }
    for (size_t i = 0; i < middles.size(); i++) middles[i] *= 1 / counts[i];
    return cells;
}

// Points of one cell that face the same way and have nearly the same color become one.
static uint64_t LookOf(const MeshData::Vertex& vertex) {
    Vec3 n = vertex.normal;
    Pixel c = vertex.color;
    return uint64_t{n.x > 0} << 8 | uint64_t{n.y > 0} << 7 | uint64_t{n.z > 0} << 6 | (c.r >> 6) << 4 |
           (c.g >> 6) << 2 | c.b >> 6;
}

size_t AddCoarse(const MeshData& mesh, float cell, std::vector<MeshData::Vertex>& vertices,
                 std::vector<uint32_t>& indices) {
    std::vector<Vec3> middles;
    std::vector<uint32_t> cells = FindCells(mesh, cell, middles);
    std::unordered_set<uint64_t> triangles;
    std::unordered_map<uint64_t, uint32_t> known;
    size_t before = indices.size();
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const uint32_t* corners = &mesh.indices[i];
        uint64_t a = cells[corners[0]], b = cells[corners[1]], c = cells[corners[2]];
        if (a == b || b == c || c == a) continue;
        while (a > b || a > c) { // the same triangle may begin at another corner
            uint64_t first = a;
            a = b, b = c, c = first;
        }
        if (!triangles.insert(a << 42 ^ b << 21 ^ c).second) continue;
        for (int corner = 0; corner < 3; corner++) {
            const MeshData::Vertex& vertex = mesh.vertices[corners[corner]];
            uint64_t look = uint64_t{cells[corners[corner]]} << 9 | LookOf(vertex);
            auto [found, isNew] = known.try_emplace(look, static_cast<uint32_t>(vertices.size()));
            if (isNew) {
                vertices.push_back(vertex);
                vertices.back().position = middles[cells[corners[corner]]];
            }
            indices.push_back(found->second);
        }
    }
    return indices.size() - before;
}
