#include "engine/text/Markup.h"
#include "engine/data/Palette.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

static constexpr struct {
    std::string_view name;
    TextTag::Kind kind;
} TagNames[] = {
    {"b", TextTag::Bold},        {"i", TextTag::Italic},       {"u", TextTag::Underline},
    {"color", TextTag::Color},   {"size", TextTag::Size},      {"br", TextTag::Break},
    {"sprite", TextTag::Sprite}, {"material", TextTag::Other}, {"font", TextTag::Other},
    {"style", TextTag::Other},
};

// Colours that texts can name. If the game's palette has the same name, its colour is used.
static constexpr struct {
    std::string_view name;
    Color color;
} PlainColors[] = {
    {"white", {1, 1, 1}},
    {"black", {0, 0, 0}},
    {"grey", {0.5f, 0.5f, 0.5f}},
    {"gray", {0.5f, 0.5f, 0.5f}},
    {"red", {1, 0, 0}},
    {"green", {0, 1, 0}},
    {"blue", {0, 0, 1}},
    {"yellow", {1, 0.92f, 0.02f}},
    {"cyan", {0, 1, 1}},
    {"orange", {1, 0.5f, 0}},
    {"purple", {0.63f, 0.13f, 0.94f}},
};

static std::string_view Trim(std::string_view text) {
    size_t first = text.find_first_not_of(" \""), last = text.find_last_not_of(" \"");
    return first == std::string_view::npos ? "" : text.substr(first, last - first + 1);
}

static bool ReadColor(std::string_view value, Color& color) {
    if (ParseHexColor(value, color) || FindPaletteColor(value, color)) return true;
    for (const auto& plain : PlainColors)
        if (plain.name == value) {
            color = plain.color;
            return true;
        }
    return false;
}

static bool ReadSize(std::string_view value, TextTag& tag) {
    tag.isPercent = value.ends_with('%');
    if (tag.isPercent) value.remove_suffix(1);
    const char* end = value.data() + value.size();
    return std::from_chars(value.data(), end, tag.size).ptr == end && tag.size > 0 && tag.size < 10000;
}

bool TakeTag(std::string_view& text, TextTag& tag) {
    size_t end = text.find('>');
    if (!text.starts_with('<') || end == std::string_view::npos) return false;
    std::string_view inside = text.substr(1, end - 1);
    tag = {};
    tag.isClosing = inside.starts_with('/');
    if (tag.isClosing) inside.remove_prefix(1);

    std::string_view name = inside.substr(0, inside.find_first_of(" ="));
    auto known =
        std::find_if(std::begin(TagNames), std::end(TagNames), [&](auto& t) { return t.name == name; });
    if (known == std::end(TagNames)) return false;
    tag.kind = known->kind;

    size_t equals = inside.find('=');
    std::string_view value = equals == std::string_view::npos ? "" : Trim(inside.substr(equals + 1));
    if (!tag.isClosing) {
        if (tag.kind == TextTag::Color && !ReadColor(value, tag.color)) return false;
        if (tag.kind == TextTag::Size && !ReadSize(value, tag)) return false;
    }
    tag.name = value;
    text.remove_prefix(end + 1);
    return true;
}

std::string EscapeMarkup(std::string_view text) {
    std::string escaped;
    for (char c : text) escaped.append(c == '<' ? 2 : 1, c);
    return escaped;
}

std::string InColor(std::string_view text, Color color) {
    auto part = [](float value) {
        return static_cast<int>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
    };
    char tag[16];
    std::snprintf(tag, sizeof tag, "<color=#%02X%02X%02X>", part(color.r), part(color.g), part(color.b));
    return std::string(tag).append(text).append("</color>");
}

std::string StripMarkup(std::string_view text) {
    std::string plain;
    for (TextTag tag; !text.empty();) {
        if (text.starts_with("<<")) {
            text.remove_prefix(1);
        } else if (TakeTag(text, tag)) {
            if (tag.kind == TextTag::Break) plain += '\n';
            continue;
        }
        plain += text[0];
        text.remove_prefix(1);
    }
    return plain;
}
