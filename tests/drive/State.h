#pragma once
#include <string>

// What there is to know about the running game, as one line of JSON.
std::string StateOfGame();

// It can be used.
bool IsMenuOpen();
