#pragma once
#include <string_view>

class Control;
class Picture;
class Sprite;

// The pictures of buttons and windows.
class OceanUISprites {
public:
    // `kind`: "blue", "gold", "pale" and "close" for buttons, "frame" for windows. Does nothing if the picture is
    // missing.
    static void Apply(Picture* image, std::string_view kind);
    // Sets the button's colors for pressed and disabled.
    static void Configure(Control* button);
    // `index`: 0 settings, 1 shop, 2 saves, 3 sliders.
    static Sprite* HeaderIcon(int index);
};
