/*
 * Builds terrains from a small island recipe and compares what they answer with the triangles they
 * are made of. SmallIsland gives a fresh recipe that a test may change before it makes a Terrain;
 * Area sums up chosen triangles. The last test loads the islands in the asset folder and looks for
 * the models of their plants.
 */
#include "engine/recipes/Terrain.h"
#include "engine/core/Log.h"
#include "engine/recipes/Ground.h"
#include "engine/recipes/Mesh.h"
#include <gtest/gtest.h>

static TerrainRecipe SmallIsland() {
    TerrainRecipe recipe;
    recipe.size = 120;
    recipe.coast = {{40, 0}, {0, 40}, {-40, 0}, {0, -40}};
    recipe.ragged = 0;
    // Leads from the distance to the coast, negative in the sea, to a height: -12 at 40 out, 3 at
    // 10 inland. Further out it stays at -12, as the test at x = 5000 expects.
    recipe.shore = Curve::Linear(-40, -12, 10, 3);
    LandRecipe hill{{{-10, 5}}, 40, 12};
    LandRecipe yard{{{15, 0}}, 20, 4, true};
    yard.clear = true;
    recipe.land = {hill, yard};
    recipe.paths = {{{{15, 0}, {-10, 5}}}};
    PlantRecipe trees{{"Models/Palm1", "Models/Palm2"}};
    trees.spacing = 4;
    trees.height = {1, 100};
    trees.solid = true;
    recipe.plants = {trees};
    return recipe;
}

TEST(Terrain, AnswersWithTheGroundThatIsSeen) {
    Terrain island(SmallIsland());
    ASSERT_FALSE(island.Chunks().empty());
    for (const auto& mesh : island.Chunks())
        for (size_t i = 0; i < mesh->Data().indices.size(); i += 3) {
            const MeshData& chunk = mesh->Data();
            // The centre of the triangle. Height has to give the same y there, so it must follow
            // the flat triangles and not the smooth shape behind them.
            Vec3 middle;
            for (size_t corner : {i, i + 1, i + 2})
                middle += chunk.vertices[chunk.indices[corner]].position / 3;
            Vec3 normal = chunk.vertices[chunk.indices[i]].normal;
            ASSERT_NEAR(island.Height(middle.x, middle.z), middle.y, 0.001f);
            ASSERT_GT(Dot(island.Normal(middle.x, middle.z), normal), 0.999f);
            ASSERT_GT(normal.y, 0);
        }
    EXPECT_NEAR(island.Height(15, 0), 4, 0.1f);
    EXPECT_LT(island.Height(-55, -55), -3);
    EXPECT_NEAR(island.Height(5000, 0), -12, 0.01f);
}

// The area of the triangles for which `counts` is true, in square metres seen from above.
template<class Counts> static float Area(const Terrain& island, Counts counts) {
    float area = 0;
    for (const auto& mesh : island.Chunks())
        for (size_t i = 0; i < mesh->Data().indices.size(); i += 3) {
            auto corner = [&](size_t k) { return mesh->Data().vertices[mesh->Data().indices[i + k]]; };
            MeshData::Vertex a = corner(0), b = corner(1), c = corner(2);
            // The y of the cross product is twice the area seen from above, and positive for
            // triangles that face up.
            if (counts(a, b, c)) area += Cross(b.position - a.position, c.position - a.position).y / 2;
        }
    return area;
}

TEST(Terrain, ColorsMeetAtCleanEdges) {
    TerrainRecipe recipe = SmallIsland();
    recipe.land[1].color = Color{1, 0, 0, 1};
    Terrain island(recipe);
    float red = Area(island, [](auto a, auto b, auto c) {
        // The corners of a triangle are all red or all not, so no colour fades across an edge.
        EXPECT_TRUE((a.color.g == 0) == (b.color.g == 0) && (b.color.g == 0) == (c.color.g == 0));
        return a.color.g == 0;
    });
    EXPECT_GT(red, 80);
    EXPECT_LT(red, 314); // the area of the circle, without the path in it

    auto all = [](auto...) { return true; };
    recipe.land[1].color = Color::Clear;
    recipe.paths.clear();
    // The island with a red yard and a path must cover as much ground as one with neither, so
    // cutting triangles along the edges of colours may neither lose nor double any.
    EXPECT_NEAR(Area(island, all), Area(Terrain(recipe), all), 1) << "there are holes";
}

TEST(Terrain, PlantsStandOnDryGroundBesideTheWay) {
    TerrainRecipe recipe = SmallIsland();
    Terrain island(recipe), again(recipe);
    Ground ground(recipe);
    size_t plants = 0;
    for (const Terrain::Growth& growth : island.Growths())
        for (const Terrain::Pose& pose : growth.poses) {
            plants++;
            EXPECT_TRUE(growth.isSolid);
            EXPECT_GE(pose.position.y, 0.9f);
            EXPECT_GE(ground.ToClearing({pose.position.x, pose.position.z}, true), 2);
        }
    EXPECT_GT(plants, 40u);
    ASSERT_EQ(island.Growths().size(), 2u);
    // Equal recipes must give equal plants. The last pose of the last model is compared, with all
    // the others placed before it.
    EXPECT_EQ(island.Growths()[1].poses.back().position, again.Growths()[1].poses.back().position);
}

TEST(Terrain, PlantsKeepToTheirHome) {
    TerrainRecipe recipe = SmallIsland();
    PlantRecipe flowers{{"Models/Flower"}, {{-25, -5}, {-15, -15}}, 12, 2};
    recipe.plants = {flowers};
    Terrain island(recipe);
    ASSERT_EQ(island.Growths().size(), 1u);
    EXPECT_GT(island.Growths()[0].poses.size(), 10u);
    for (const Terrain::Pose& pose : island.Growths()[0].poses) {
        // The home runs along the line x + z = -30, so this is the distance from it. A flower at
        // (-20, -4) is 6 · 0.707 = 4.24 away; 6 is half the width of 12.
        float across = (pose.position.x + pose.position.z + 30) * std::sqrt(0.5f);
        EXPECT_LE(std::abs(across), 6);
    }
}

TEST(Terrain, AllIslandsOfTheGameAreInOrder) {
    LogCapture log;
    for (Terrain* island : Assets::LoadAll<Terrain>("Terrain"))
        for (const Terrain::Growth& growth : island->Growths()) {
            std::string text;
            EXPECT_TRUE(Assets::Read(growth.model + ".mesh.json", text))
                << island->Path() << " wants " << growth.model;
        }
    EXPECT_EQ(log.Text(), "");
}
