/*
 * Builds small recipes from JSON text and checks the size, volume, normals, bones and colours of
 * the meshes, and the messages logged for mistakes. Build wraps the parts it is given into a
 * recipe for BuildMesh; Corner and Volume read the result through its index list. Tests that need
 * recipe files or a cache use the RecipeFolder fixture, while the last one goes through the models
 * in the asset folder.
 */
#include "engine/recipes/MeshRecipe.h"
#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/MeshBuilder.h"
#include "engine/recipes/Pose.h"
#include "engine/recipes/Recipes.h"
#include <cstring>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// parts may hold several parts divided by commas. The wrapper adds no line breaks, which is why
// messages are expected with ":1:".
static MeshData Build(const std::string& parts) {
    setenv("XDG_CACHE_HOME", "/dev/null", 1); // no cache: results of an earlier version would hide mistakes
    MeshData mesh;
    BuildMesh({"Thing", "Thing.mesh.json", "{\"shade\": 0, \"parts\": [" + parts + "]}"}, mesh);
    return mesh;
}

static Vec3 Corner(const MeshData& mesh, size_t index) { return mesh.vertices[mesh.indices[index]].position; }

// Positive when all fronts look outwards, whatever the shape.
static float Volume(const MeshData& mesh) {
    // Each triangle spans a tetrahedron with the origin, whose signed volume is a · (b × c) / 6.
    // In a closed mesh whatever lies outside the shape cancels out, so it doesn't matter where the
    // origin is.
    float volume = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3)
        volume += Dot(Corner(mesh, i), Cross(Corner(mesh, i + 1), Corner(mesh, i + 2))) / 6;
    return volume;
}

TEST(MeshRecipe, FormsHaveTheirSizeAndFaceOutwards) {
    // The volumes follow from the forms. The capsule is a cylinder of π/4 · 2 = 1.571 and a ball
    // of π/6 = 0.524, together 2.094. The notched profile of the loft has an area of 0.25, which
    // the scales 1 and 2 make 0.5 and the length 3 makes 1.5. The mirrored boxes reach from x =
    // -2.5 to 2.5. A scale of -2 must not turn the box inside out, or its volume would be
    // negative.
    struct {
        const char* part;
        Vec3 size;
        float volume, tolerance;
    } cases[] = {
        {R"({"box": [1, 2, 3]})", {1, 2, 3}, 6, 0.001f},
        {R"({"box": [1, 2, 3], "bevel": 0.1})", {1, 2, 3}, 5.9f, 0.05f},
        {R"({"box": 1, "taper": 0})", {1, 1, 1}, 0.333f, 0.001f},
        {R"({"ball": [1, 2, 1], "detail": 4})", {1, 2, 1}, 1.047f, 0.03f},
        {R"({"stone": 2, "seed": 3})", {2, 2, 2}, 5, 2},
        {R"({"cylinder": [1, 2, 1], "sides": 32})", {1, 2, 1}, 1.571f, 0.02f},
        {R"({"capsule": [1, 3, 1], "sides": 32})", {1, 3, 1}, 2.094f, 0.1f},
        {R"({"lathe": [[2, 1], [0, 1]], "sides": 4, "square": 1})",
         {1, 2, 1},
         2,
         0.01f}, // from top to bottom
        {R"({"loft": [[0, 1, 2], [3, 1, 2]], "profile": [[-0.5, -0.5], [0, 0], [0.5, -0.5], [0, 0.5]]})",
         {1, 2, 3},
         1.5f,
         0.01f},
        {R"({"tube": [[0, 0, 0], [0, 4, 0]], "width": 1, "sides": 32})", {1, 4, 1}, 3.1416f, 0.05f},
        {R"({"sheet": [[0, 0], [2, 0], [2, 1], [1, 1], [1, 2], [0, 2]], "thickness": 0.5})",
         {2, 2, 0.5f},
         1.5f,
         0.001f},
        {R"({"fin": [[0, 0], [0, 1], [1, 0]], "thickness": 0.5})", {0.5f, 1, 1}, 0.25f, 0.001f},
        {R"({"box": 1, "at": [2, 0, 0], "mirror": true})", {5, 1, 1}, 2, 0.001f},
        {R"({"box": 1, "scale": [1, -2, 1]})", {1, 2, 1}, 2, 0.001f},
        {R"({"box": 1, "repeat": {"count": 3, "move": [0, 2, 0]}})", {1, 5, 1}, 3, 0.001f},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.part);
        MeshData mesh = Build(c.part);
        Vec3 size = mesh.GetBounds().max - mesh.GetBounds().min;
        EXPECT_NEAR(Distance(size, c.size), 0, c.tolerance > 1 ? 1 : 0.03);
        EXPECT_NEAR(Volume(mesh), c.volume, c.tolerance);
        for (size_t i = 0; i < mesh.indices.size(); i += 3) {
            // The winding gives the real direction of the face, and the stored normal of its first
            // corner has to agree within about 8 degrees.
            Vec3 side = Cross(Corner(mesh, i + 1) - Corner(mesh, i), Corner(mesh, i + 2) - Corner(mesh, i));
            EXPECT_GT(Dot(side.Normalized(), mesh.vertices[mesh.indices[i]].normal), 0.99f);
        }
    }
}

TEST(MeshRecipe, SmoothPartsKeepTheirEdges) {
    MeshData mesh = Build(R"({"cylinder": [1, 1, 1], "sides": 12, "smooth": true})");
    EXPECT_EQ(mesh.vertices.size(), 48u); // 12 points above and 12 below, each once for the side and once for the end
}

TEST(MeshRecipe, BonesNestMirrorAndBend) {
    // The right tube runs from the arm at x = 1 to x = 3, with the hand at x = 2. Mirroring the
    // arm repeats what hangs on it and turns _R into _L; the second Body adds no bone.
    MeshData mesh = Build(R"({"bone": "Body", "at": [0, 1, 0], "parts": [
        {"bone": "Arm_R", "at": [1, 0, 0], "mirror": true, "parts": [
            {"bone": "Hand_R", "at": [1, 0, 0]},
            {"tube": [[0, 0, 0], [2, 0, 0]], "detail": 8, "skin": ["Arm_R", "Hand_R"], "soft": 0.25}]}]},
        {"bone": "Body", "at": [0, 1, 0]})"); // the same bone again
    std::vector<std::string> names;
    for (const MeshData::Bone& bone : mesh.bones) names.push_back(bone.name);
    EXPECT_EQ(names, (std::vector<std::string>{"Body", "Arm_R", "Hand_R", "Arm_L", "Hand_L"}));
    EXPECT_EQ(mesh.bones[4].parent, 3);
    EXPECT_EQ(mesh.bones[4].position, Vec3(-1, 0, 0)); // relative to the elbow

    // Swings the outer half of the left tube from -x to straight up. It starts at the hand, (-2,
    // 1), and is 1 long, so it ends at y = 2.
    Bounds bounds = Posed(mesh, {{"Hand_L", Quat::Euler(0, 0, -90)}}).GetBounds();
    EXPECT_NEAR(bounds.min.x, -2.05f, 0.1f); // the left hand stands upright now
    EXPECT_NEAR(bounds.max.y, 2, 0.01f);
    EXPECT_NEAR(bounds.max.x, 3, 0.01f); // the right one stayed
}

TEST(MeshRecipe, MistakesAreNamedAndTheRestIsBuilt) {
    std::pair<const char*, const char*> cases[] = {
        {R"({"box": 1, "colour": "sand"})", "Thing.mesh.json:1: colour: PartRecipe has no such field"},
        {R"({"box": 1, "color": "sandd"})", "Thing.mesh.json:1: color: "},
        {R"({"box": 1, "ball": 1})", "a part has one form"},
        {R"({"box": 1, "skin": ["Tail"]})", "skin: there is no bone \"Tail\""},
        {R"({"bone": "Tail", "box": 1, "repeat": {"count": 2, "move": [1, 0, 0]}})",
         "bone: there are two called \"Tail\""},
        {R"({"use": "Models/Nothing"})", "use: there is no Models/Nothing.mesh.json"},
    };
    for (auto [part, problem] : cases) {
        // A fresh capture for each case keeps the message of one from satisfying the next. The
        // plain box behind the faulty part has to give triangles whatever becomes of that part.
        LogCapture log;
        EXPECT_FALSE(Build(std::string(part) + ", {\"box\": 1}").indices.empty());
        EXPECT_TRUE(log.Contains(problem)) << log.Text();
    }
}

TEST(Mesh, IsABoxWhereAFileNamesNone) {
    Json path;
    Json::Parse(R"("Models/Nothing")", path);
    ReadContext context("Thing.object.json");
    LogCapture log;
    Mesh* mesh = nullptr;
    EXPECT_TRUE(ValueTraits<Mesh*>::Read(mesh, path, context));
    EXPECT_TRUE(log.Contains("Thing.object.json:1: there is no Models/Nothing.mesh.json")) << log.Text();
    ASSERT_TRUE(mesh);
    EXPECT_GT(mesh->GetBounds().Extents().y, 0.1f);
}

// Gives each test a folder for its recipes. Assets goes back to "data" before the folder is
// removed, as later tests read the models there.
class RecipeFolder : public testing::Test {
protected:
    RecipeFolder() {
        std::filesystem::create_directories(folder);
        Assets::SetFolder(folder);
    }
    ~RecipeFolder() override {
        Assets::SetFolder("data");
        std::filesystem::remove_all(folder);
    }
    void Write(const std::string& name, const std::string& text) {
        std::ofstream(folder + "/" + name) << text;
    }

    std::string folder = testing::TempDir() + "recipes";
};

TEST_F(RecipeFolder, RecipesUseEachOtherInOtherColors) {
    Write(
        "Hat.mesh.json",
        R"({"colors": {"cloth": "#ff0000", "band": "#00ff00"}, "parts": [{"box": 1, "color": "cloth", "tint": 0}, {"box": 2, "color": "band", "tint": 0}]})");
    // Replaces only cloth; band keeps the colour from Hat. The first vertex belongs to the first
    // part, the last to the second.
    MeshData mesh = Build(R"({"use": "Hat", "colors": {"cloth": "#0000ff"}})");
    EXPECT_EQ(mesh.vertices.front().color, (Pixel{0, 0, 255, 255}));
    EXPECT_EQ(mesh.vertices.back().color, (Pixel{0, 255, 0, 255}));

    Write("Loop.mesh.json", R"({"parts": [{"box": 1}, {"use": "Loop"}]})");
    LogCapture log;
    EXPECT_FALSE(Build(R"({"use": "Loop"})").indices.empty());
    EXPECT_TRUE(log.Contains("Loop.mesh.json:1: use: a recipe can't use itself"));
}

TEST_F(RecipeFolder, GivesTheSameFromTheCacheAndAnew) {
    AssetFile file{
        "Stones", "Stones.mesh.json",
        R"({"parts": [{"bone": "Stone#", "stone": 1, "rough": 0.1, "repeat": {"count": 5, "moveBy": [3, 0, 3]}}]})"};
    MeshData made, kept, anew;
    setenv("XDG_CACHE_HOME", folder.c_str(), 1);
    // The first build can fill the cache, the second can read it, and the third has to do without.
    BuildMesh(file, made);
    BuildMesh(file, kept);
    setenv("XDG_CACHE_HOME", "/dev/null", 1);
    BuildMesh(file, anew);
    for (const MeshData* other : {&kept, &anew}) {
        // Has to come first, as memcmp reads as many bytes from the other mesh as made has.
        ASSERT_EQ(made.vertices.size(), other->vertices.size());
        EXPECT_EQ(0, std::memcmp(made.vertices.data(), other->vertices.data(),
                                 made.vertices.size() * sizeof made.vertices[0]));
        EXPECT_EQ(made.indices, other->indices);
        ASSERT_EQ(other->bones.size(), 5u);
        // The # in the name becomes the number of the copy, counted from 1.
        EXPECT_EQ(other->bones[4].name, "Stone5");
    }
}

TEST(MeshRecipe, AllModelsOfTheGameAreInOrder) {
    LogCapture log;
    for (const std::string& path : Assets::List("", ".mesh.json")) {
        AssetFile file{path, path + ".mesh.json", {}};
        MeshRecipe recipe;
        Assets::Read(file.name, file.text);
        // Reading and assembling are separate steps here, as shade is changed in between.
        ReadRecipe(file, MeshRecipe::TypeInfo, &recipe);
        recipe.shade = 0;
        MeshData mesh = Assemble(recipe, file.name);
        EXPECT_FALSE(mesh.indices.empty() && mesh.bones.empty()) << path;
    }
    EXPECT_EQ(log.Text(), "");
}
