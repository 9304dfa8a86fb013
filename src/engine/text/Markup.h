#pragma once
#include "engine/math/Vector.h"
#include <string>
#include <string_view>

// A tag in a text: <b> <i> <u> <color=#ffcc00> <color=grey> <size=30> <size=150%>, each until its closing tag; <sprite
// name="…"> and <br>. Tags for fonts and materials do nothing. "<<" shows a "<".
struct TextTag {
    enum Kind { Bold, Italic, Underline, Color, Size, Sprite, Break, Other } kind = Other;
    bool isClosing = false;
    ::Color color;
    float size = 0;
    bool isPercent = false;
    std::string_view name; // of a sprite; points into the text
};

// Removes a tag from the beginning of the text; false if the text doesn't begin with one.
bool TakeTag(std::string_view& text, TextTag& tag);

// For names and other texts that people type: within a text with markup, the result looks just as it was typed.
std::string EscapeMarkup(std::string_view text);
// A text with markup, colored.
std::string InColor(std::string_view text, Color color);
// The text without its tags.
std::string StripMarkup(std::string_view text);
