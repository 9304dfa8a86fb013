#pragma once
#include <optional>
#include <string_view>

// The buttons that the screen offers for the item in the player's hands. The texts are keys of the text table and also
// name the icons: "Eat" shows GuideUI/EatIcon. An empty text means no button.
struct HeldUses {
    std::string_view hint;         // shown when the player takes the item
    std::string_view hintName;     // stands in the hint for "{}"
    bool isHintLasting = false;    // the hint stays as long as it is true
    std::string_view whileHeld;    // for primary input that is held down
    std::string_view secondary;    // for secondary input
    bool reelsIn = false;          // the secondary button gives primary input instead
    bool canAim = false;           // secondary input switches aiming on and off
    std::optional<float> progress; // 0..1, shown around the secondary button
};
