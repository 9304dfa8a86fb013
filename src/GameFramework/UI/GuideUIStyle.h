#pragma once
#include "engine/math/Vector.h"
#include <string_view>

class Object;
class Picture;
class Sprite;

// Shapes for panels, drawn by code, and icons from one picture.
class GuideUIStyle {
public:
    // Rounded panels that can be stretched: "cream", "blue", "navy", "white", and "plain" to be colored. "round" has
    // half circles as ends, "circle" is a blue disc.
    static Sprite* Shape(std::string_view kind);
    // `index`: 0 to 15, row by row from the upper left.
    static Sprite* Icon(int index);

    static void Skin(Picture& image, std::string_view kind);
    static Picture* AddIcon(Object& parent, int index, Vec2 position, Vec2 size);
};
