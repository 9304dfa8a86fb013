#pragma once
#include "engine/core/World.h"
#include <string>
#include <string_view>

// The arena: matches against bots, entered from the main menu. A match is a session like any other, with one player, on
// an island of its own. Nothing from the arena changes the story's worlds, and the arena has its own copy of the
// player's profile.
class DurorOzudiMode {
public:
    static inline Static<bool> Active{false};   // an arena session is running or beginning
    static inline Static<bool> Entering{false}; // the search for other players is shown
    static constexpr std::string_view ModeId = "duror_ozudi", SceneName = "DurorOzudi";
    static constexpr const char* SaveDirectory = "Modes/DurorOzudi/Arena";

    // Does nothing unless the main menu is open: not while a game begins, in a pause, or from the cottage.
    static void Enter();
    static void BeginSession(); // called when the search has ended
    static void ReturnToMenu(); // called when the menu has opened
};
