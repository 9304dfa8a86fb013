#pragma once
#include "engine/core/World.h"
#include <string>
#include <string_view>

// Matches against bots, entered from the main menu. They are a session like any other, with one player, on an island of
// their own. Nothing of it gets into the worlds of the story, and the player's profile is a copy that the arena keeps.
class DurorOzudiMode {
public:
    static inline Static<bool> Active{false};   // the session that runs, or begins, is the arena's
    static inline Static<bool> Entering{false}; // it looks for others to play with
    static constexpr std::string_view ModeId = "duror_ozudi", SceneName = "DurorOzudi";
    static constexpr const char* SaveDirectory = "Modes/DurorOzudi/Arena";

    // Only from the menu itself: not while a game begins, in a pause, or from the cottage.
    static void Enter();
    static void BeginSession(); // everybody has been found
    static void ReturnToMenu(); // when the menu has opened
};
