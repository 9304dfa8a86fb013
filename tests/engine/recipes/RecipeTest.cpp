/*
 * Builds a recipe with an unknown field and checks that the message names the file and the line of
 * the mistake.
 */
#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/Recipes.h"
#include <gtest/gtest.h>

static MeshData Build(const std::string& text) {
    MeshData mesh;
    BuildMesh({"Thing", "Thing.mesh.json", text}, mesh);
    return mesh;
}

TEST(MeshRecipe, MistakesAreNamedAndTheRestIsBuilt) {
    LogCapture log;
    EXPECT_EQ(Build("{\"parts\": [\n{\"box\": 1, \"colour\": \"sand\"},\n{\"ball\": 1}]}").bones.size(), 0u);
    EXPECT_TRUE(log.Contains("Thing.mesh.json:2: colour: PartRecipe has no such field")) << log.Text();
}
