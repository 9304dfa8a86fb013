#pragma once
#include <optional>
#include <string_view>

// What the buttons on the screen offer to whoever holds a thing. The texts are keys of the table, and name the icons too:
// "Eat" shows GuideUI/EatIcon. Without one there is no such button.
struct HeldUses {
    std::string_view hint;         // told when it comes up
    bool isHintUrgent = false;     // it stays until something else is to be told
    std::string_view whileHeld;    // primary input, as long as it is pressed
    std::string_view secondary;    // secondary input
    bool reelsIn = false;          // the secondary button gives primary input instead
    bool canInspect = true;        // there is something to tell about it
    bool canAim = false;           // secondary input, switched on and off
    bool canReload = false;
    std::optional<float> progress; // 0..1, shown around the secondary button
};
