#pragma once
#include "engine/data/Asset.h"
#include "engine/text/GlyphAtlas.h"

class FontFace;

// A font file of the data folder's "Fonts" or of the system, and which of its faces.
struct FontFile {
    RECORD(FontFile)
    std::string file; // "opentype/noto/NotoSansCJK-Bold.ttc"
    int face = 0;

    FontFace* Open() const;

private:
    mutable FontFace* _opened = nullptr;
    mutable bool _isTried = false;
};

// Fonts are known by name, "Fonts/Text", and made of files: Text.font.json.
class Font : public Asset {
    RECORD_ASSET(Font, ".font.json")
public:
    FontFile regular, bold;       // bold may be missing
    std::vector<Font*> fallbacks; // asked in this order for what the files don't have

    // What texts without a font use.
    static Font* Default();

    // A box when neither this font nor its fallbacks have the character.
    const Glyph& Find(uint32_t character, bool isBold = false) const;
    // Draws all characters of the text ahead, so that the first screen with them doesn't wait. Remembered between
    // starts.
    void Warm(std::string_view text) const;

    // From the baseline to the line's top and to its bottom, in em.
    float Ascent() const;
    float Descent() const;

    // A line to be laid under characters: take as much of its middle as needed.
    static const Glyph& Underline();

private:
    const Glyph* Search(uint32_t character, bool isBold, int depth) const;
};
