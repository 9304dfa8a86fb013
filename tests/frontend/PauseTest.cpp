#include "core/ClientSettings.h"
#include "engine/input/DesktopTouch.h"
#include "engine/input/RawInput.h"
#include "engine/input/WindowEvents.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/Canvas.h"
#include "frontend/MainMenuManager.h"
#include "frontend/PauseManager.h"
#include "hud/HudCanvases.h"
#include "player/Player.h"
#include "support/TestGamepad.h"
#include <gmock/gmock.h>

static bool IsStored(std::string_view key) {
    DataFolder::Flush();
    std::string content;
    return DataFolder::Read("preferences.json", content) && content.find(key) != content.npos;
}

TEST(Pause, StopsThePlayerAndNotTheWorld) {
    GameWorld host;
    host.Host();
    ASSERT_TRUE(host.Until([] { return Player::LocalPlayer && !MainMenuManager::IsInMenu; }));
    Player& player = **Player::LocalPlayer;
    uint32_t tick = Network::Tick();

    PauseManager::TogglePause();
    Preferences::SetInt("Fish", 3);
    host.Run(1);
    EXPECT_TRUE(player.BlockInputs());
    EXPECT_TRUE(player.IsAfk());
    EXPECT_FALSE(HudCanvases::BossCanvasActive());
    EXPECT_GE(Network::Tick(), tick + 25);
    EXPECT_FALSE(IsStored("Fish"));

    PauseManager::TogglePause();
    host.Run(0.2f);
    EXPECT_FALSE(player.BlockInputs());
    EXPECT_FALSE(player.IsAfk());
    EXPECT_TRUE(HudCanvases::BossCanvasActive());
    EXPECT_TRUE(IsStored("Fish"));
}

TEST(Pause, AWorldWithOnePlayerWaitsWhileAnotherWindowHasTheFocus) {
    GameWorld host;
    host.Host();
    ASSERT_TRUE(host.Until([] { return Player::LocalPlayer && !MainMenuManager::IsInMenu; }));
    auto ticksInASecond = [&] {
        host.Enter();
        uint32_t before = Network::Tick();
        host.Run(1);
        return Network::Tick() - before;
    };
    (*WindowEvents::OnFocus)(false);
    host.Run(0.1f);
    EXPECT_EQ(ticksInASecond(), 0u);

    // Others play on the same device, in a window of their own.
    GameWorld guest;
    guest.Join();
    ASSERT_TRUE(guest.Until(GameWorld::IsPlaying));
    EXPECT_GT(ticksInASecond(), 20u);
    guest.Leave();
    host.Run(2);
    EXPECT_EQ(ticksInASecond(), 0u);
    (*WindowEvents::OnFocus)(true);
    host.Run(0.1f);
    EXPECT_GT(ticksInASecond(), 20u);
}

TEST(Pause, BorrowsTheMouse) {
    GameWorld host;
    host.Host();
    ASSERT_TRUE(host.Until([] { return Player::LocalPlayer && !MainMenuManager::IsInMenu; }));
    RawInput::MoveMouse(Canvas::ScreenSize() * 0.5f, {});
    RawInput::SetMouseButton(MouseControl::LeftButton, true);
    RawInput::SetMouseButton(MouseControl::LeftButton, false);
    for (bool isHeld : {true, false, true}) {
        host.Run(0.1f);
        EXPECT_EQ(DesktopTouch::IsHoldingMouse(), isHeld);
        RawInput::SetKey("escape", true);
        RawInput::SetKey("escape", false);
    }
}

TEST(Pause, AGamepadOpensAndClosesIt) {
    GameWorld game;
    TestGamepad gamepad(game);
    auto press = [&](GamepadButton button) {
        gamepad.Press(button);
        return *PauseManager::IsPaused;
    };
    EXPECT_FALSE(press(GamepadButton::East));
    EXPECT_TRUE(press(GamepadButton::Start));
    EXPECT_FALSE(press(GamepadButton::East));
}

TEST(Pause, TellsWhyThereIsNoHud) {
    GameWorld host;
    host.Host();
    ASSERT_TRUE(host.Until([] { return Player::LocalPlayer && !MainMenuManager::IsInMenu; }));
    ClientSettings::ToggleCheats(true);
    for (bool isOff : {true, false}) {
        for (bool isDown : {true, false}) {
            RawInput::SetKey(Key("u"), isDown);
            host.Run(0.1f);
        }
        EXPECT_EQ(HudCanvases::BossCanvasActive(), !isOff);
        PauseManager::TogglePause(true);
        EXPECT_EQ(Scenes::FindObject("ScreensOff", false) != nullptr, isOff);
        PauseManager::TogglePause(false);
        host.Run(0.1f);
    }
}

TEST(Pause, EndsWithTheWorld) {
    GameWorld host;
    host.Host();
    ASSERT_TRUE(host.Until([] { return Player::LocalPlayer && !MainMenuManager::IsInMenu; }));
    PauseManager::TogglePause(true);
    MainMenuManager::ToggleMenu(true);
    EXPECT_FALSE(PauseManager::IsPaused);
}
