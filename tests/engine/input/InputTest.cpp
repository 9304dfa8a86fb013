#include "engine/core/Log.h"
#include "engine/input/DesktopTouch.h"
#include "engine/input/InputActions.h"
#include "engine/input/RawInput.h"
#include "engine/input/TextInput.h"
#include "engine/scene/Frame.h"
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
// Writes down what happens to actions, text and fingers, in order.
struct Witness : Tracked, TextReader {
    std::vector<std::string> story;

    void Watch(const std::string& name) {
        InputAction& action = InputActions::Get(name);
        for (auto* event : {&action.OnPerformed, &action.OnCanceled})
            event->Add(this, [this, name](const InputContext& context) {
                bool isDirection = context.direction.y != 0;
                story.push_back(!context.isPressed ? name + " off"
                                : isDirection      ? Format("{} {1:0.##} {2:0.##}", name, context.direction.x,
                                                            context.direction.y)
                                                   : Format("{} {1:0.##}", name, context.value));
            });
    }
    void OnText(std::string_view text) override { story.push_back("text " + std::string(text)); }
    void OnComposition(std::string_view text, int) override {
        story.push_back("perhaps " + std::string(text));
    }
    void OnKey(Key key, bool shift, bool control) override {
        story.push_back(Format("key {}{}{}", shift ? "shift+" : "", control ? "ctrl+" : "", key.Name()));
    }
    std::vector<std::string> Story() {
        for (const FingerChange& change : RawInput::FingerChanges()) {
            static constexpr const char* phases[] = {"down", "move", "up"};
            story.push_back(Format("finger {} {} {} {}", change.finger, phases[change.phase],
                                   change.position.x, change.position.y));
        }
        return std::exchange(story, {});
    }
};

struct InputTest : testing::Test {
    World world;
    Witness witness;

    static void Frame(float seconds = 0.02f) { FrameLoop::Run(seconds); }
    static void Tap(Key key) {
        RawInput::SetKey(key, true);
        RawInput::SetKey(key, false);
    }
    std::vector<std::string> Next() {
        Frame();
        return witness.Story();
    }
};
} // namespace

TEST_F(InputTest, DataNamesOnlyThingsThatExist) {
    LogCapture log;
    InputActions::Get("Pause");
    Frame();
    EXPECT_EQ(log.Text(), "");
}

TEST_F(InputTest, ActionsGetWhatTheirBindingGives) {
    for (const char* name : {"PlayerMove", "PlayerJump", "InventoryScroll", "Inventory1", "Inventory5"})
        witness.Watch(name);
    Tap("1");
    Tap("5");
    Tap("space"); // a tap between two frames isn't lost
    EXPECT_THAT(Next(), ElementsAre("Inventory1 0", "Inventory1 off", "Inventory5 4", "Inventory5 off",
                                    "PlayerJump 1", "PlayerJump off"));
    RawInput::TurnWheel({0, -1});
    RawInput::TurnWheel({0, -1});
    EXPECT_THAT(Next(), ElementsAre("InventoryScroll -1", "InventoryScroll off", "InventoryScroll -1",
                                    "InventoryScroll off"));
    EXPECT_EQ(RawInput::Wheel(), Vec2(0, -2));

    RawInput::SetKey("w", true);
    RawInput::SetKey("d", true);
    RawInput::SetKey("a", true);
    EXPECT_THAT(Next(), ElementsAre("PlayerMove 0 1", "PlayerMove 0.71 0.71", "PlayerMove 0 1"));
    EXPECT_EQ(InputActions::Get("PlayerMove").Direction(), Vec2(0, 1));
    EXPECT_TRUE(RawInput::IsHeld("w") && RawInput::WentDown("w"));
    RawInput::ReleaseAll();
    EXPECT_EQ(Next().back(), "PlayerMove off");
    EXPECT_FALSE(RawInput::IsHeld("w"));
}
