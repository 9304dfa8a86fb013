#pragma once
#include "engine/math/Vector.h"
#include <functional>
#include <string>
#include <string_view>

class Button;
class Font;
class Label;
class Object;
class ScreenRect;

// The look of all screens: ink-blue letters on ivory panels, blue and golden buttons, windows framed in water.
//     auto* card = OceanUI::Panel(object, "Card", {0, 40}, {600, 300}, "white");
//     OceanUI::Text(card->object, "存档1", {0, 90}, {540, 50}, OceanUI::HeadingSize);
//     OceanUI::Button(card->object, "进入", {0, -90}, {220, 76}, [this] { Enter(); }, true);
// Positions and sizes are units of a canvas made for 1920 x 1080; a position is where the middle lies, from the middle
// of the parent. Screens differ: what must be seen on all of them stays within 1640 x 925 or is anchored to an edge.
// The same look for screens in data files: OceanStyle.h and the templates in data/Screens.
class OceanUI {
public:
    static constexpr Color Ink{0.035f, 0.12f, 0.30f, 1}; // letters
    static constexpr Color Ivory{1, 0.985f, 0.93f, 1};   // paper
    static constexpr Color Sand{0.92f, 0.91f, 0.87f, 1}; // paper beside ivory one
    static constexpr Color Sunlight{1, 0.76f, 0.2f, 1};  // for what the player should notice
    static constexpr float UnusableAlpha = 0.5f; // of what can't be used now, but says why when it is pressed
    // Of letters, in units.
    static constexpr float TitleSize = 42, HeadingSize = 32, TextSize = 26, SmallSize = 22;

    static void Place(ScreenRect& rect, Vec2 position, Vec2 size);
    // `skin` is a shape of GuideUIStyle; "white" is ivory paper.
    static ScreenRect* Panel(Object& parent, std::string name, Vec2 position, Vec2 size,
                             std::string_view skin);
    // The text begins at the left, in the middle of its height.
    static Label* Text(Object& parent, std::string_view text, Vec2 position, Vec2 size, float fontSize);
    // A blue or golden button, named after its title. The title "×" gives the round button that closes windows.
    static ::Button* Button(Object& parent, const std::string& title, Vec2 position, Vec2 size,
                            std::function<void()> action, bool gold = false);
    // Marks the selected one of several buttons: blue instead of pale.
    static void Highlight(::Button& button, bool on);
    // Makes a panel a window with a header. `icon` is one of GuideUIStyle; some titles have their own.
    static void Frame(Object& root, const std::string& title, int icon);
    // A picture of the folder GuideUI.
    static void AssetIcon(Object& parent, std::string_view asset, Vec2 position, Vec2 size);

    static ::Font* Font();
    // Makes the letters thick, so that they can be read on small screens.
    static void StrongText(Label& text);
    // Gives all texts and buttons below `root` this look, for screens from data files.
    static void StyleControls(Object& root);
    // Gives the rows of the options two colors in turn. Must be called again when some of the rows come or go.
    static void Settings(Object& root);
};
