#include "engine/graphics/Stage.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"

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

TEST_F(Stage, LowPanelsHaveStraightRimsAndSmoothColors) {
    Image shape(128, 128); // greener towards the top, with a red rim at its left and right
    for (int y = 0; y < 128; y++)
        for (int x = 0; x < 128; x++)
            shape.At(x, y) = {static_cast<uint8_t>(x < 3 || x > 124 ? 255 : 0), static_cast<uint8_t>(y * 2),
                              0, 255};
    Texture texture(std::move(shape));
    auto* screen = Object::Create("Screen")->Add<Canvas>();
    auto* panel = Object::Create("Panel", &screen->object)->Add<Picture>();
    Canvas::SetScreenSize({Size, Size});
    panel->SetSprite(Sprite::Cut(&texture, {{}, {128, 128}}, {30, 30, 30, 30}));
    for (int height : {44, 64, 74}) {
        panel->GetRect().SetSizeDelta({80, static_cast<float>(height)});
        Image seen = Draw();
        int left = (Size - 80) / 2, first = (Size - height) / 2 + 2;
        for (int y = first + 1; y < first + height - 4; y++) {
            EXPECT_NEAR(seen.At(left + 1, y).r, seen.At(left + 1, first).r, 12)
                << height << " high, row " << y;
            EXPECT_NEAR(seen.At(Size / 2, y).g, seen.At(Size / 2, y - 1).g, 20)
                << height << " high, row " << y;
        }
    }
}
