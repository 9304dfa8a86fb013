#pragma once

// A reason to keep sticks, keys and drags from the character, like an open menu. Whoever has one names it once in its
// source file: `static InputBlock paused([] { return *PauseManager::IsPaused; });`
// Player::BlockInputs asks them all.
class InputBlock {
public:
    explicit InputBlock(bool (*holds)());

    static bool AnyHolds();
};
