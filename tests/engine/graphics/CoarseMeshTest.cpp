#include "engine/graphics/CoarseMesh.h"
#include "engine/data/Asset.h"
#include "engine/recipes/Recipes.h"
#include <gtest/gtest.h>

// A model and the triangles of its coarse levels.
class CoarseMeshTest : public testing::Test {
protected:
    using Corners = std::array<MeshData::Vertex, 3>;

    void Build(const std::string& parts) {
        // No cache: results of an earlier version would hide mistakes.
        setenv("XDG_CACHE_HOME", "/dev/null", 1);
        BuildMesh({"Thing", "Thing.mesh.json", R"({"shade": 0, "parts": [)" + parts + "]}"}, mesh);
        coarse = CoarseMesh(mesh);
        ASSERT_GE(coarse.levels.size(), 2u);
    }

    std::vector<Corners> Triangles(const CoarseMesh::Level& level) const {
        std::vector<Corners> triangles;
        auto vertex = [&](size_t i) {
            uint32_t index = coarse.indices.at(i);
            return index < mesh.vertices.size() ? mesh.vertices[index]
                                                : coarse.vertices.at(index - mesh.vertices.size());
        };
        for (size_t i = level.first; i < level.first + level.count; i += 3)
            triangles.push_back({vertex(i), vertex(i + 1), vertex(i + 2)});
        return triangles;
    }

    MeshData mesh;
    CoarseMesh coarse;
};

TEST_F(CoarseMeshTest, APalmKeepsItsLeavesAtAnyDistance) {
    Build(R"({"tube": [[0, -6, 0], [0, 0, 0]], "sides": 12, "width": 0.4},
             {"sheet": [[0, 0], [0.4, 0.7], [0.5, 1.6], [0, 2.7], [-0.5, 1.6], [-0.4, 0.7]], "bend": 70,
              "turn": [50, 0, 0], "sway": 1, "repeat": {"count": 9, "turn": [0, 40, 0]}})");
    auto leaves = [](const std::vector<Corners>& triangles) {
        float area = 0;
        Bounds bounds;
        for (const auto& [a, b, c] : triangles) {
            if (std::max({a.uv.y, b.uv.y, c.uv.y}) <= 0) continue;
            area += Cross(b.position - a.position, c.position - a.position).Length() / 2;
            for (const MeshData::Vertex* corner : {&a, &b, &c}) bounds.Add(corner->position);
        }
        return std::pair{area, bounds};
    };
    std::vector<Corners> whole;
    for (size_t i = 0; i < mesh.indices.size(); i += 3)
        whole.push_back({mesh.vertices[mesh.indices[i]], mesh.vertices[mesh.indices[i + 1]],
                         mesh.vertices[mesh.indices[i + 2]]});
    auto [area, crown] = leaves(whole);
    for (const CoarseMesh::Level& level : coarse.levels) {
        auto [left, bounds] = leaves(Triangles(level));
        EXPECT_NEAR(left / area, 1, 0.35f) << "error " << level.error;
        EXPECT_LT(Distance(bounds.Center(), crown.Center()), level.error + 0.2f) << "error " << level.error;
        EXPECT_NEAR(bounds.Extents().Length() / crown.Extents().Length(), 1, 0.25f)
            << "error " << level.error;
    }
}

TEST_F(CoarseMeshTest, HandsThatTouchComeApart) {
    Build(R"({"bone": "Hand_R", "mirror": true, "parts": [
              {"tube": [[0, 0, 0], [0.1, 0, 0], [0.2, 0, 0]], "sides": 24, "smooth": true}]})");
    for (const CoarseMesh::Level& level : coarse.levels)
        for (const auto& [a, b, c] : Triangles(level))
            EXPECT_TRUE(a.bones[0] == b.bones[0] && b.bones[0] == c.bones[0]) << "error " << level.error;
}
