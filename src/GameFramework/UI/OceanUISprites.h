#pragma once
#include <string_view>

class Control;
class Picture;
class Sprite;

// What buttons and windows are covered with.
class OceanUISprites {
public:
    // "blue", "gold", "pale" and "close" for buttons, "frame" for windows. Without the picture nothing changes.
    static void Apply(Picture* image, std::string_view kind);
    // How a button shows that it is pressed or switched off.
    static void Configure(Control* button);
    // 0 settings, 1 shop, 2 saves, 3 sliders.
    static Sprite* HeaderIcon(int index);
};
