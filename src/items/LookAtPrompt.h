#pragma once
#include "engine/scene/Component.h"
#include <functional>

class Item;

// Something that can be done with what the player looks at, shown as a button.
struct PromptAction {
    std::string label;
    std::function<void()> run;
    std::string price;     // of what is bought
    bool isAdvert = false; // an advertisement is the price
};

// What the screen says about something that the player looks at. An Interactable only fills in the first part:
//     ShowPrompt({.text = "船", .actions = {{"驾驶", [this] { Drive(); }}}});
struct LookAtPrompt {
    std::string text;
    std::vector<PromptAction> actions; // the most important one first
    bool isRefused = false;            // the player can't have it now
    enum class Place { BesideMiddle, AboveTarget, OnTarget } place = Place::BesideMiddle; // of the text

    Ref<Component> source; // who shows the prompt, and takes it away again
    Ref<Object> target;
    Ref<Item> item;      // shown as a turning picture
    bool isDrip = false; // the letters shimmer
};
