#pragma once
#include "engine/math/Vector.h"
#include <string>
#include <string_view>
#include <vector>

class Graphic;

// What a person sees and reads on the screens.
class Screen {
public:
    static std::vector<std::string> Texts();
    static bool HasText(std::string_view part);
    // The middle of the foremost control with that text or object name; false when none can be touched.
    static bool FindControl(std::string_view name, Vec2& pixel);
    // All that can be touched now, with the pixel to do so, from the upper left corner.
    static std::vector<std::pair<std::string, Vec2>> Controls();
    // From the upper left corner, as in pictures, to the lower left one, as in the game.
    static Vec2 Flip(Vec2 pixel);
};
