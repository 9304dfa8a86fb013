#include "engine/graphics/Stage.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

// Makes a screen in the world, two metres in front of the camera.
static Object* PutScreen(const char* children) {
    static int number = 0;
    std::string path = "Test/Screen" + std::to_string(number++);
    std::string text =
        std::string(R"({"components": {"Canvas": {"_inWorld": true}}, "children": [)") + children + "]}";
    auto* plan =
        static_cast<Template*>(Template::Kind.load({path, path + Template::Kind.suffix, text}).release());
    Object* screen = Instantiate(Assets::Add(path, std::unique_ptr<Template>(plan)));
    screen->SetPosition({0, 0, 2});
    return screen;
}

TEST_F(Stage, MasksCutWhatStandsInTheWorld) {
    PutScreen(R"({
        "name": "Left half", "components": {"ScreenRect": {"_position": [-5, 0], "_size": [10, 10]}, "RectMask": {}},
        "children": [{"name": "Wide", "components": {"ScreenRect": {"_size": [40, 10]}, "Picture": {"_color": "#ff0000"}}}]
    })");
    Image seen = Draw();
    EXPECT_GT(seen.At(Size / 4, Size / 2).r, 200);
    EXPECT_EQ(seen.At(Size * 3 / 4, Size / 2).r, 0);
}

TEST_F(Stage, MonitorsShowWhatTheirCameraSees) {
    Object* screen = PutScreen(R"(
        {"name": "Eye", "position": [0, 0, -40], "components": {"Camera": {"_clear": "Color", "_background": "#00ff00"}}},
        {"name": "Monitor", "components": {"ScreenRect": {"_size": [1, 1]}, "CameraPicture": {"_camera": "/Eye"}}}
    )");
    EXPECT_GT(DrawMiddle().g, 200);
    screen->SetActive(false);
    EXPECT_EQ(DrawMiddle().g, 0);
}
