#include "GameFramework/UI/AnimationUIRect.h"
#include "GameFramework/UI/Joystick.h"
#include "engine/core/Format.h"
#include "engine/core/World.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include <gtest/gtest.h>

using namespace GameFramework;

namespace {
struct WidgetsTest : testing::Test {
    World world;
    Object& screen = Object::Create("Screen")->Add<Canvas>()->object;

    WidgetsTest() { Canvas::SetScreenSize({1000, 1000}); }
    // Makes an object from the text of a data file.
    Object& Make(const std::string& name, const std::string& text) {
        auto plan = Template::Kind.load({name, name + Template::Kind.suffix, text});
        Assets::Add(name, std::unique_ptr<Template>(static_cast<Template*>(plan.release())));
        return *Instantiate(Assets::Load<Template>(name), &screen);
    }
};
} // namespace

static std::string StickWith(const std::string& fields) {
    return R"({"components": {"ScreenRect": {"_size": [800, 800]}, "TouchArea": {},
                              "Joystick": {"m_Joystick": "./Ring", "m_JoystickKnob": "./Ring/Knob")" +
           fields + R"(}},
               "children": [{"name": "Ring", "components": {"ScreenRect": {}},
                             "children": [{"name": "Knob", "components": {"ScreenRect": {}}}]}]})";
}

TEST_F(WidgetsTest, SticksTellWhatAThumbDoes) {
    const struct {
        const char *name, *fields;
        bool isSeenAtRest;
        Vec2 ringUnderThumb;
        const char* heard;
    } cases[] = {
        {"Floating stick", "", false, {200, 0}, "down (1, 0) end at 1700 "},
        {"Visible stick", R"(, "isSeenAtRest": true)", true, {200, 0}, "down (1, 0) end at 1700 "},
        {"Static stick", R"(, "isStatic": true, "maxRadius": 200)", true, {0, 0}, "down (1, 0) end at 1700 "},
    };
    for (const auto& c : cases) {
        Object& object = Make(c.name, StickWith(c.fields));
        auto* stick = object.Get<Joystick>();
        Object* ring = object.Find("Ring");
        std::string heard;
        stick->onDown.Add(stick, [&] { heard += "down "; });
        stick->onMove.Add(stick, [&](Vec2 way) { heard += Format("({}, {}) ", way.x, way.y); });
        stick->onMoveEnd.Add(stick, [&] { heard += "end "; });
        stick->onMoveEndPointCheck.Add(
            stick, [&](const PointerEvent& event) { heard += Format("at {} ", event.position.x); });

        EXPECT_EQ(ring->IsActive(), c.isSeenAtRest) << c.name;
        RawInput::PutFinger(1, {700, 500});
        FrameLoop::Run(0.02f);
        EXPECT_TRUE(ring->IsActive()) << c.name;
        EXPECT_EQ(ScreenRect::Of(*ring).Position(), c.ringUnderThumb) << c.name;
        RawInput::MoveFinger(1, {1700, 500});
        FrameLoop::Run(0.02f);
        RawInput::LiftFinger(1);
        FrameLoop::Run(0.02f);
        EXPECT_EQ(ring->IsActive(), c.isSeenAtRest) << c.name;
        EXPECT_EQ(heard, c.heard) << c.name;

        heard.clear();
        RawInput::SetKey("d", true);
        for (int frame = 0; frame < 2; frame++) FrameLoop::Run(0.02f);
        RawInput::SetKey("d", false);
        FrameLoop::Run(0.02f);
        EXPECT_EQ(heard, "(1, 0) (1, 0) end ") << c.name;
        object.SetActive(false);
    }
}

TEST_F(WidgetsTest, PartsThatHaveGoneAwayAreBackWhenTheirScreenAppears) {
    Object& object = Make("Sliding parts", R"({
        "components": {"AnimationUIRect": {"rectAnimRight": ["./Side"], "rectAnimScale": ["./Middle"]}},
        "children": [{"name": "Side", "components": {"ScreenRect": {}}}, {"name": "Middle", "components": {"ScreenRect": {}}}]})");
    object.Get<AnimationUIRect>()->AnimLeftOut();
    EXPECT_EQ(ScreenRect::Of(*object.Find("Side")).Position(), Vec2(-1500, 0));
    object.Find("Middle")->SetLocalScale({});
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_EQ(ScreenRect::Of(*object.Find("Side")).Position(), Vec2());
    EXPECT_EQ(object.Find("Middle")->LocalScale(), Vec3::One);
}
