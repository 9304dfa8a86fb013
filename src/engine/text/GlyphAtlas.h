#pragma once
#include "engine/math/Vector.h"
#include <cstdint>
#include <memory>
#include <vector>

// A character as a distance field: a texel is 0.5 on the outline, 1 from `Reach` texels inside the character on, and 0
// from `Reach` texels outside on.
struct GlyphPicture {
    static constexpr int TexelsPerEm = 48, Reach = 6;

    int left = 0, bottom = 0; // in texels from the pen's place on the baseline
    int width = 0, height = 0;
    std::vector<uint8_t> texels; // the first row is the bottom one
};

// The measures of a character, and the place of its picture. Lengths are in em: 1 is the size of the font.
struct Glyph {
    float advance = 0;
    int page = -1; // of the atlas; -1 for characters that show nothing, like a space
    Vec2 min, max; // the picture's corners, from the pen's place on the baseline
    Vec2 uvMin, uvMax;
};

// A texture full of glyphs, one byte a texel.
class GlyphPage {
public:
    static constexpr int Size = 2048;
    // How much a distance field, which goes on from one end of the page to the other, would change on that way.
    static constexpr float FieldPerPage = float{Size} / (2 * GlyphPicture::Reach);
    struct Area {
        int x = 0, y = 0, width = 0, height = 0;
    };

    const uint8_t* Texels() const { return _texels.data(); }
    // The graphics device has a copy of some version of the page, and needs the area that was drawn since. Version 0 is
    // an empty page.
    size_t Version() const { return _drawn.size(); }
    Area ChangedSince(size_t version) const;

private:
    friend class GlyphAtlas;
    struct Shelf {
        int y, height, used;
    };
    bool Place(int width, int height, Area& area);

    std::vector<uint8_t> _texels = std::vector<uint8_t>(size_t{Size} * Size);
    std::vector<Area> _drawn;
    std::vector<Shelf> _shelves;
    int _top = 0;
};

// The pictures of all characters used so far, from all fonts. Pictures are never removed.
class GlyphAtlas {
public:
    static const std::vector<std::unique_ptr<GlyphPage>>& Pages();
    static Glyph Add(const GlyphPicture& picture, float advance);
};
