#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include "engine/data/Palette.h"
#include "engine/media/Image.h"
#include "engine/recipes/Recipes.h"
#include "engine/recipes/Scene.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

static Image Paint(const std::string& name, const std::string& text) {
    setenv("XDG_CACHE_HOME", "/dev/null", 1);
    Image image;
    BuildImage({"Picture", "Picture" + name, text}, image);
    return image;
}

TEST(ImageRecipe, SvgHasItsBottomRowFirstAndColorsOfThePalette) {
    Image image = Paint(".svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="3">
        <rect width="4" height="1" fill="@sand"/><rect y="2" width="4" height="1" fill="#ff8000" opacity="0.5"/></svg>)");
    ASSERT_EQ(image.width, 4);
    ASSERT_EQ(image.height, 3);
    EXPECT_EQ(image.At(0, 2), ToPixel(PaletteColor("sand")));
    EXPECT_EQ(image.At(0, 1).a, 0);
    EXPECT_GT(image.At(0, 1).r, 200); // so that smoothing doesn't darken the edge beside it
    Pixel bottom = image.At(3, 0); // half transparent, but as bright as before
    EXPECT_NEAR(bottom.r, 255, 2);
    EXPECT_NEAR(bottom.g, 128, 2);
    EXPECT_NEAR(bottom.a, 128, 1);
}

TEST(ImageRecipe, MistakesAreNamed) {
    LogCapture log;
    std::string svg =
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="3"><rect fill="@sandd"/></svg>)";
    EXPECT_EQ(Paint(".svg", svg).width, 4);
    EXPECT_TRUE(log.Contains("Picture.svg: the palette has no color \"sandd\"")) << log.Text();
    EXPECT_EQ(Paint(".svg", "<svg").width, 0);
    EXPECT_EQ(Paint(".svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="100000" height="3"/>)").width,
              0);
    EXPECT_EQ(Paint(".painting.json", R"({"width": 0})").width, 0);
    EXPECT_TRUE(log.Contains("Picture.painting.json: width and height"));
}

static const std::string RedPlate =
    R"({"width": 40, "height": 40, "eye": [0, 8, -8], "fov": 30, "sun": [0, 1, 0],
    "parts": [{"box": [2, 0.1, 2], "color": "#808080"})";
static const std::string RedBox = R"(, {"box": 0.5, "at": [0.4, 1, 0], "color": "#ff0000"})";

TEST(ImageRecipe, PaintingsShowModelsInLightAndShadow) {
    Image plate = Paint(".painting.json", RedPlate + "]}"),
          shaded = Paint(".painting.json", RedPlate + RedBox + "]}");
    EXPECT_EQ(shaded.At(0, 0).a, 0);
    EXPECT_GT(shaded.At(23, 25).r, shaded.At(23, 25).g * 3) << "the red box";
    EXPECT_LT(shaded.At(22, 20).r * 5, plate.At(22, 20).r * 4)
        << "its shadow, against the same place without it";
}

TEST(ImageRecipe, SvgShowsPaintings) {
    std::string folder = testing::TempDir() + "paintings";
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/Box.painting.json") << RedPlate + RedBox + "]}";
    Assets::SetFolder(folder);
    Image painting = Paint(".painting.json", RedPlate + RedBox + "]}");
    Image framed = Paint(".svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="50" height="40">
        <image href="painting:Box" x="10" width="40" height="40"/></svg>)");
    Assets::SetFolder("data");
    std::filesystem::remove_all(folder);
    EXPECT_EQ(framed.At(33, 25), painting.At(23, 25));
    EXPECT_EQ(framed.At(5, 25).a, 0);
}

TEST(ImageRecipe, AllPicturesOfTheGameAreInOrder) {
    LogCapture log;
    for (const std::string& path : Assets::List("", ".svg")) {
        std::string text;
        Assets::Read(path + ".svg", text);
        bool isPainted = text.find("painting:") != std::string::npos; // paintings take seconds; they are only parsed, below
        EXPECT_TRUE(isPainted || Paint(".svg", text).width > 0) << path;
    }
    for (const std::string& path : Assets::List("", ".painting.json")) {
        AssetFile file{path, path + ".painting.json", {}};
        SceneRecipe scene;
        Assets::Read(file.name, file.text);
        EXPECT_TRUE(ReadRecipe(file, SceneRecipe::TypeInfo, &scene)) << path;
        SceneSource(scene);
    }
    EXPECT_EQ(log.Text(), "");
}
