#pragma once
#include "core/OnlineIslandManager.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Scene.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include "player/PlayerMovement.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

// The host's player in the scene "DevIsland", with a gamepad.
struct PlayerTest : testing::Test {
    // Height of the ground, and of a player's middle when standing on it.
    static constexpr float Floor = 2, Standing = 2.9f;

    GameWorld game;
    InputDevice* gamepad = nullptr;
    GamepadState pad;

    void SetUp() override {
        game.Host();
        ASSERT_TRUE(game.Until(GameWorld::IsPlaying));
        OnlineIslandManager::TpToSpecificIsland(5);
        ASSERT_TRUE(game.Until([] { return Scenes::Find("DevIsland") && Me().Movement()->Grounded(); }));
        game.Run(0.5f);
        gamepad = RawInput::AddGamepad("Test", false);
    }

    static Player& Me() { return **Player::LocalPlayer; }
    static Vec3 Position() { return Me().Position(); }
    static float Speed() {
        return Vec2{Me().Movement()->Velocity().x, Me().Movement()->Velocity().z}.Length();
    }

    void Stick(Vec2 direction, float seconds = 0) {
        pad.leftStick = direction;
        Apply(seconds);
    }
    void Press(GamepadButton button) {
        pad.Set(button, true);
        Apply(GameWorld::FrameSeconds);
        pad.Set(button, false);
        Apply(GameWorld::FrameSeconds);
    }
    void Place(Vec3 position, float yaw = 0) {
        Stick({});
        Me().LocalTeleport(position, yaw, false);
        game.Run(0.5f);
    }

private:
    void Apply(float seconds) {
        game.Enter();
        RawInput::SetGamepad(gamepad, pad);
        game.Run(seconds);
    }
};
