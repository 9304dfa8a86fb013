#pragma once
#include "engine/data/Asset.h"
#include "engine/text/GlyphAtlas.h"

class FontFace;

// A font file, in the data folder's "Fonts" or of the system, and the number of a face in it.
struct FontFile {
    RECORD(FontFile)
    std::string file; // "opentype/noto/NotoSansCJK-Bold.ttc"
    int face = 0;

    FontFace* Open() const;

private:
    mutable FontFace* _opened = nullptr;
    mutable bool _isTried = false;
};

// A font with a name like "Fonts/Text". Its file, Text.font.json, tells which font files it uses.
class Font : public Asset {
    RECORD_ASSET(Font, ".font.json")
public:
    FontFile regular, bold;       // bold may be missing
    std::vector<Font*> fallbacks; // fonts for characters that this one doesn't have, in this order

    // The font of texts that don't name one.
    static Font* Default();

    // Returns a box if neither this font nor its fallbacks have the character.
    const Glyph& Find(uint32_t character, bool isBold = false) const;
    // Draws all characters of the text now, so that the first screen with them doesn't have to wait. The pictures are
    // kept on disk for the next start.
    void Warm(std::string_view text) const;

    // From the baseline to the line's top and to its bottom, in em.
    float Ascent() const;
    float Descent() const;

    // The line under underlined characters: use as much of its middle as needed.
    static const Glyph& Underline();

private:
    const Glyph* Search(uint32_t character, bool isBold, int depth) const;
};
