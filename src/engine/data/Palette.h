#pragma once
#include "engine/math/Vector.h"
#include <string_view>

// The colours of the whole game by name ("sand", "turquoise"), from Palette.json. White and a log line for a
// name that isn't in it.
Color PaletteColor(std::string_view name);
bool FindPaletteColor(std::string_view name, Color& color);
// "#ffcc00", or with an opacity "#ffcc0080".
bool ParseHexColor(std::string_view text, Color& color);
