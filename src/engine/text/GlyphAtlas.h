#pragma once
#include "engine/math/Vector.h"
#include <cstdint>
#include <memory>
#include <vector>

// A character as a distance field: the texel is 0.5 on the outline, 1 and 0 at `Reach` texels inside and outside of it.
struct GlyphPicture {
    static constexpr int TexelsPerEm = 48, Reach = 6;

    int left = 0, bottom = 0; // in texels from the pen's place on the baseline
    int width = 0, height = 0;
    std::vector<uint8_t> texels; // the first row is the bottom one
};

// How a character is set and where its picture lies. Lengths are in em, which is the size of the font.
struct Glyph {
    float advance = 0;
    int page = -1; // of the atlas; none for what shows nothing, like a space
    Vec2 min, max; // the picture's corners, from the pen's place on the baseline
    Vec2 uvMin, uvMax;
};

// A texture full of glyphs, one byte a texel.
class GlyphPage {
public:
    static constexpr int Size = 2048;
    // How much of the distance field lies on the way from one end of the page to the other.
    static constexpr float FieldPerPage = float{Size} / (2 * GlyphPicture::Reach);
    struct Area {
        int x = 0, y = 0, width = 0, height = 0;
    };

    const uint8_t* Texels() const { return _texels.data(); }
    // Whoever has uploaded some version needs the area that was drawn since; version 0 is an empty page.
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

// The pictures of all characters used so far, of all fonts. Pages and what is on them stay.
class GlyphAtlas {
public:
    static const std::vector<std::unique_ptr<GlyphPage>>& Pages();
    static Glyph Add(const GlyphPicture& picture, float advance);
};
