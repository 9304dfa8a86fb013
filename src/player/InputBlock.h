#pragma once

// A reason to keep sticks, keys and drags from the character, like an open menu. An open window of UIManager is one
// already. A class that has another reason declares it once in its source file:
//     static InputBlock paused([] { return *PauseManager::IsPaused; });
// Player::BlockInputs asks all of them.
class InputBlock {
public:
    explicit InputBlock(bool (*holds)());

    static bool AnyHolds();
};
