/*
 * Finds the glyph for a character by asking a font's own files first and then its fallbacks, with
 * a drawn box as the last resort. Files are opened when first needed, and the glyphs themselves
 * belong to FontFace and the atlas. Warm takes the same files ahead of time, but not the
 * fallbacks.
 */
#include "engine/text/Font.h"
#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "engine/text/FontFace.h"
#include <algorithm>

FIELDS(FontFile, file, face)
FIELDS(Font, regular, bold, fallbacks)

// Fallbacks of fallbacks are used too. The limit is for fonts that name each other in a circle.
static constexpr int MaxDepth = 3;
// In em. Used for a font whose files are missing.
static constexpr float DefaultAscent = 0.9f, DefaultDescent = 0.25f;

// A failure is remembered like a success, so a missing file isn't looked for again with every
// character. Changing the file name after the first call has no effect.
FontFace* FontFile::Open() const {
    if (!_isTried && !file.empty()) _opened = FontFace::Open(file, face);
    _isTried = true;
    return _opened;
}

Font* Font::Default() {
    static Font* font = nullptr;
    if (!font) font = Assets::Load<Font>("Fonts/Text");
    if (font) return font;
    static Font* none = [] {
        LogError("There is no font \"Fonts/Text\": texts can't be read");
        return Assets::Add("Fonts/None", std::make_unique<Font>());
    }();
    return none;
}

// Characters that show nothing and only change their neighbours: marks of direction, joiners, variants and skin tones
// of emoji.
static bool IsUnseen(uint32_t c) {
    return c < 0x20 || (c >= 0x200B && c <= 0x200F) || (c >= 0x202A && c <= 0x202E) ||
           (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF ||
           (c >= 0x1F3FB && c <= 0x1F3FF) || c >= 0xE0000;
}

static Glyph DrawMissing() {
    constexpr float em = GlyphPicture::TexelsPerEm;
    GlyphShape shape;
    shape.AddBox(Vec2{0.08f, -0.06f} * em, Vec2{0.62f, 0.78f} * em);
    // Lies 0.06 em inside the first box on each side. The advance of 0.7 em leaves the same 0.08
    // em free at the left and at the right.
    shape.AddBox(Vec2{0.14f, 0} * em, Vec2{0.56f, 0.72f} * em, true);
    GlyphPicture picture;
    shape.Draw(picture);
    return GlyphAtlas::Add(picture, 0.7f);
}

const Glyph& Font::Find(uint32_t character, bool isBold) const {
    static const Glyph unseen;
    if (IsUnseen(character)) return unseen;
    if (const Glyph* glyph = Search(character, isBold, 0)) return *glyph;
    static const Glyph missing = DrawMissing();
    return missing;
}

const Glyph* Font::Search(uint32_t character, bool isBold, int depth) const {
    // The other style of this font comes before any fallback: a bold character that only the
    // regular file has is shown in regular.
    for (const FontFile* file : {isBold ? &bold : &regular, isBold ? &regular : &bold})
        if (FontFace* face = file->Open())
            if (const Glyph* glyph = face->Find(character)) return glyph;
    // Depth runs from 0 to 3. If A and B name each other, the search visits A, B, A, B and stops.
    if (depth == MaxDepth) return nullptr;
    for (const Font* fallback : fallbacks)
        if (const Glyph* glyph = fallback->Search(character, isBold, depth + 1)) return glyph;
    return nullptr;
}

void Font::Warm(std::string_view text) const {
    std::u32string characters;
    while (!text.empty())
        if (uint32_t character = TakeUtf8(text); !IsUnseen(character)) characters += character;
    // The face makes its cache key from these characters in their order, so "abba" and "ab" must
    // both arrive as "ab".
    std::sort(characters.begin(), characters.end());
    characters.erase(std::unique(characters.begin(), characters.end()), characters.end());
    for (const FontFile* file : {&regular, &bold})
        if (FontFace* face = file->Open()) face->Warm(characters);
}

// Bold text uses the regular file's measure too, so changing the style doesn't move the line.
float Font::Ascent() const {
    FontFace* face = regular.Open();
    return face ? face->Ascent() : DefaultAscent;
}

float Font::Descent() const {
    FontFace* face = regular.Open();
    return face ? face->Descent() : DefaultDescent;
}

const Glyph& Font::Underline() {
    static const Glyph line = [] {
        constexpr float em = GlyphPicture::TexelsPerEm;
        GlyphShape shape;
        // Two em wide and 0.06 em thick, just below the baseline.
        shape.AddBox(Vec2{0, -0.15f} * em, Vec2{2, -0.09f} * em);
        GlyphPicture picture;
        shape.Draw(picture);
        return GlyphAtlas::Add(picture, 2);
    }();
    return line;
}
