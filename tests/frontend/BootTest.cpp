#include "engine/input/RawInput.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "engine/storage/DataFolder.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScreenRect.h"
#include "engine/ui/TextField.h"
#include "platform/AccountDialog.h"
#include "platform/ChannelSDKManager.h"
#include "platform/PrivacyPolicyManager.h"
#include <filesystem>
#include <gmock/gmock.h>
#include <unistd.h>

using testing::HasSubstr;

static bool IsShown(std::string_view name) { return Scenes::FindObject(name, false); }

static void RunFrames(int frames) {
    for (int i = 0; i < frames; i++) FrameLoop::Run(0.02f);
}

namespace {
// Several starts of the game with the same data folder.
class BootTest : public testing::Test {
protected:
    ~BootTest() override { std::filesystem::remove_all(folder); }
    void Start() {
        DataFolder::SetPath(folder);
        Time::SetSteady(true);
        Scenes::LoadNow("Boot", true);
        RunFrames(3);
    }
    const std::string folder = testing::TempDir() + "boot-test-" + std::to_string(getpid());
};
} // namespace

TEST_F(BootTest, AsksOnceAndThenGoesStraightToTheGame) {
    {
        World world;
        Start();
        EXPECT_TRUE(IsShown("Privacy"));
        EXPECT_FALSE(IsShown("Account"));
        PrivacyPolicyManager::Instance->AccpetClick();
        RunFrames(3);
        auto* store = Scenes::FindFirst<AccountDialog>();
        EXPECT_TRUE(IsShown("Account"));
        store->Cancel();
        EXPECT_TRUE(IsShown("Login")); // the player can try again
        Scenes::FindObject("Login")->Get<Button>()->Click();
        RunFrames(3);
        auto corners = ScreenRect::Of(store->object.GetInChildren<TextField>()->object).Corners();
        RawInput::PutFinger(1, {corners[0].x + 50, (corners[0].y + corners[2].y) / 2});
        RawInput::LiftFinger(1);
        RunFrames(1);
        RawInput::TypeText("  小明 "); // in place of the suggested name
        RunFrames(1);
        InputDevice* gamepad = RawInput::AddGamepad("Test", false);
        GamepadState confirm;
        confirm.Set(GamepadButton::South, true);
        RawInput::SetGamepad(gamepad, confirm);
        RunFrames(1);
        store->Confirm(); // whoever confirms twice loads the game once
        RunFrames(20);
        EXPECT_EQ(ChannelSDKManager::uName, "小明");
        EXPECT_EQ(Scenes::Loaded().size(), 1u);
        EXPECT_TRUE(Scenes::Find("Game"));
    }
    World world;
    Start();
    RunFrames(5);
    EXPECT_TRUE(Scenes::Find("Game"));
    std::string events;
    DataFolder::Read("Analytics.txt", events);
    EXPECT_THAT(events, testing::AllOf(HasSubstr(" channel_login_complete_failed\n"),
                                       HasSubstr(" channel_login_complete_success\n")));
}
