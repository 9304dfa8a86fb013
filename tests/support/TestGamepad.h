#pragma once
#include "engine/input/RawInput.h"
#include "support/GameWorld.h"

// A real gamepad, not the one for the buttons on the screen.
class TestGamepad {
public:
    explicit TestGamepad(GameWorld& game) : _game(game) {}

    void Press(GamepadButton button) {
        for (bool isDown : {true, false}) {
            GamepadState state;
            state.Set(button, isDown);
            RawInput::SetGamepad(_device, state);
            _game.Run(0.1f);
        }
    }

private:
    GameWorld& _game;
    InputDevice* _device = RawInput::AddGamepad("Test", false);
};
