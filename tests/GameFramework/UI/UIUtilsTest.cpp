#include "GameFramework/UI/UIUtils.h"
#include "GameFramework/UI/UIItem.h"
#include "GameFramework/UI/UIReference.h"
#include "GameFramework/UI/UiMath.h"
#include "engine/core/Format.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include <gtest/gtest.h>

using namespace GameFramework;

namespace {
struct FishRow : UIItem<FishRow, std::string> {
    COMPONENT(FishRow, UIItem)
};

struct UIUtilsTest : testing::Test {
    World world;
    Object& screen = Object::Create("Screen")->Add<Canvas>()->object;
    Camera* camera = Object::Create("Camera")->Add<Camera>();

    UIUtilsTest() {
        Canvas::SetScreenSize({1920, 1080});
        camera->SetFlat(5.4f); // makes a metre 100 pixels wide
    }
};
} // namespace
FIELDS(FishRow)

TEST_F(UIUtilsTest, ListsShowTheirDataAndTellWhatIsClicked) {
    Object* list = Object::Create("List", &screen);
    auto* plan = Assets::Load<Template>("Screens/Button");
    std::vector<Ref<FishRow>> rows;
    std::string clicked;
    auto show = [&](const std::vector<std::string>& fish) {
        UIUtils::LoadItems(plan, *list, rows, fish, [&](FishRow& row) { clicked += row.info(); });
    };
    show({"cod ", "eel ", "ray "});
    show({"tuna "});
    EXPECT_EQ(rows.size(), 3u);
    EXPECT_FALSE(rows[1]->object.IsActive());
    rows[0]->Get<Button>()->Click();
    show({"cod ", "eel "});
    rows[1]->Get<Button>()->Click();
    EXPECT_EQ(clicked, "tuna eel ");
}

TEST_F(UIUtilsTest, TextsTakeAsMuchRoomAsTheyNeed) {
    auto* label = Object::Create("Text", &screen)->Add<Label>();
    auto measure = [&](std::string_view text) {
        return UIUtils::MeasureContentSize(label, text, 100, 400, 200);
    };
    Vec2 word = measure("a"), line = measure("a few words"),
         lines = measure("many words that need more than one line"), many = measure(std::string(500, 'x'));
    EXPECT_EQ(word.x, 100);
    EXPECT_TRUE(line.x > 100 && line.x < 400);
    EXPECT_EQ(line.y, word.y);
    EXPECT_TRUE(lines.x <= 400 && lines.y >= 2 * line.y);
    EXPECT_EQ(many.y, 200);
    EXPECT_EQ(UIUtils::MeasureContentSize(nullptr, "a", 100, 400, 200), Vec2());
}

// The place in hundredths.
static std::string Written(std::optional<Vec2> place) {
    return place ? Format("{} {}", std::lround(place->x * 100), std::lround(place->y * 100)) : "none";
}

TEST_F(UIUtilsTest, PlacesInTheWorldAreFoundOnTheScreen) {
    auto& root = ScreenRect::Of(screen);
    ScreenRect& part = ScreenRect::Of(*Object::Create("Picture", &screen));
    part.SetSize({960, 540}); // in the middle of the screen
    const struct {
        Vec3 place;
        const char *zoomed, *fromPart, *throughPart;
    } cases[] = {
        {{-2.4f, -1.35f, 5}, "75 75", "-12000 -6750", "-24000 -13500"},
        {{8, 0, 5}, "none", "40000 0", "none"},
        {{12, 0, 5}, "none", "none", "none"},
        {{0, 0, -5}, "none", "none", "none"},
    };
    for (const auto& c : cases) {
        // Only the lower left quarter of the picture is shown.
        EXPECT_EQ(Written(UIUtils::WorldToZoomedViewport(*camera, c.place, {{0, 0}, {0.5f, 0.5f}})),
                  c.zoomed);
        EXPECT_EQ(Written(UIUtils::WorldToRootCanvasFromRTCanvas(*camera, c.place, part, root)), c.fromPart);
        EXPECT_EQ(Written(UIUtils::TryWorldToUIOnRenderTexture(*camera, c.place, part, root)), c.throughPart);
    }
    EXPECT_EQ(Written(UIUtils::ZoomedViewportToUI({1, 0.5f}, root)), "96000 0");
    EXPECT_EQ(Written(UIUtils::ZoomedViewportToUI({1.1f, 0.5f}, root)), "none");

    auto* flat = Object::Create("Screen camera")->Add<Camera>();
    flat->SetFlat(54);
    EXPECT_NEAR(Distance(UiMath::WorldToLocalPoint({-5, 2.5f, 7}, *camera, *flat), {-50, 25, 7}), 0, 1e-3f);
}

TEST_F(UIUtilsTest, ReferencesAreCounted) {
    auto* parts = screen.Add<UIReference>();
    ReadContext context("test");
    Json lists;
    Json::Parse(R"({"configs": ["near", "far"]})", lists);
    UIReference::TypeInfo.Read(static_cast<Component*>(parts), lists, context);
    *UIReference::TypeInfo.FindField("objs")->As<std::vector<Ref<Object>>>(static_cast<Component*>(parts)) = {
        &screen};
    EXPECT_EQ(parts->count(), 1);
    EXPECT_EQ(parts->GetPart<Canvas>(0), screen.Get<Canvas>());
    EXPECT_EQ(parts->GetObject(1), nullptr);
    EXPECT_EQ(parts->GetPart<Canvas>(-1), nullptr);
    EXPECT_EQ(parts->GetConfig(1) + parts->GetConfig(2) + parts->GetConfig(-1), "far");
}
