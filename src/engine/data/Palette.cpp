/*
 * Looks colors up by name in a table that is read from Palette.json on the first look-up and kept
 * for the rest of the run. Both look-up functions share that table. Its entries go through the
 * color traits, which come back to ParseHexColor for texts that start with '#'.
 */
#include "engine/data/Palette.h"
#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include <charconv>
#include <map>

// std::less<> lets find take a string_view without building a string first.
static const std::map<std::string, Color, std::less<>>& Palette() {
    static const auto palette = [] {
        std::map<std::string, Color, std::less<>> colors;
        Json json;
        if (!Assets::Read("Palette.json", json)) return colors;
        ReadContext context("Palette.json");
        // An entry can't name another entry: that would be looked up while the palette is still being read.
        for (const Json& item : json.Items())
            if (item.Text().starts_with('#'))
                ValueTraits<Color>::Read(colors[item.Key()], item, context);
            else
                context.Report(item, "a color like \"#ffcc00\" was expected");
        return colors;
    }();
    return palette;
}

bool FindPaletteColor(std::string_view name, Color& color) {
    auto found = Palette().find(name);
    if (found == Palette().end()) return false;
    color = found->second;
    return true;
}

Color PaletteColor(std::string_view name) {
    Color color;
    if (!FindPaletteColor(name, color)) LogWarning("The palette has no color \"{}\"", name);
    return color;
}

bool ParseHexColor(std::string_view text, Color& color) {
    uint32_t code = 0;
    const char* end = text.data() + text.size();
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
        std::from_chars(text.data() + 1, end, code, 16).ptr != end)
        return false;
    // Six digits get full opacity in the lowest byte: 0xffcc00 becomes 0xffcc00ff.
    if (text.size() == 7) code = code << 8 | 0xFF;
    auto part = [&](int shift) { return static_cast<float>(code >> shift & 0xFF) / 255; };
    color = {part(24), part(16), part(8), part(0)};
    return true;
}
