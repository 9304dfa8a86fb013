#pragma once
#include "engine/scene/Object.h"
#include <functional>

class Item;

// Something that can be done with what the player looks at, shown as a button.
struct PromptAction {
    std::string label;
    std::function<void()> run;
    std::string price;     // of what is bought
    bool isAdvert = false; // an advertisement is the price
};

// What is said about something that the player looks at. Whoever is looked at brings what can be done with it:
//     PlayerUI::SetLookAtText({.text = "船", .actions = {{"驾驶", [this] { Drive(); }}}, .target = &object});
struct LookAtPrompt {
    std::string text;
    std::vector<PromptAction> actions; // the most important one first
    Ref<Object> target;                // the text floats above it
    Ref<Item> item;                    // shown as a turning picture
    bool isDrip = false;               // the letters shimmer
};
