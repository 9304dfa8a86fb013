#pragma once
#include "engine/math/Vector.h"
#include <string>
#include <string_view>
#include <vector>

class Object;

// What a player can see and use on the screens.
class Screen {
public:
    static std::vector<std::string> Texts();
    // Whether a text that contains the part can be read now: all of it is on the screen, and nothing lies over it.
    static bool HasText(std::string_view part) { return WhyUnread(part).empty(); }
    static std::string WhyUnread(std::string_view part); // empty if the text can be read
    // Finds the front control with that text or object name, and its middle. None if there is none that can be touched.
    static Object* FindControl(std::string_view name, Vec2& pixel);
    // All controls that can be touched now, each with a pixel to touch, counted from the upper left corner.
    static std::vector<std::pair<std::string, Vec2>> Controls();
    // Converts a pixel between pictures, which count from the upper left corner, and the game, which counts from the
    // lower left one.
    static Vec2 Flip(Vec2 pixel);
};
