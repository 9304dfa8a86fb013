#pragma once
#include <string>

// The state of the running game, as one line of JSON.
std::string StateOfGame();

// The main menu is open and can be used.
bool IsMenuOpen();
