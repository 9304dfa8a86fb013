#pragma once
#include "engine/math/Vector.h"
#include <string>
#include <string_view>

// What texts can say about their look: <b> <i> <u> <color=#ffcc00> <color=grey> <size=30> <size=150%>, each until its
// closing tag; <sprite name="…"> and <br>. Fonts and materials are named in vain. "<<" is a plain "<".
struct TextTag {
    enum Kind { Bold, Italic, Underline, Color, Size, Sprite, Break, Other } kind = Other;
    bool isClosing = false;
    ::Color color;
    float size = 0;
    bool isPercent = false;
    std::string_view name; // of a sprite; part of the text
};

// Takes a tag off the text; false when the text doesn't begin with one.
bool TakeTag(std::string_view& text, TextTag& tag);

// For names and whatever else people type: shows as it is, within a text with markup.
std::string EscapeMarkup(std::string_view text);
// A text with markup, colored.
std::string InColor(std::string_view text, Color color);
// What can be read of a text with markup.
std::string StripMarkup(std::string_view text);
