#include "engine/text/GlyphAtlas.h"
#include <algorithm>

// Texels between two pictures, so that none shows in the smoothed edge of its neighbour.
static constexpr int Gap = 1;
// Heights are rounded up to multiples of this, so that a shelf suits many characters.
static constexpr int ShelfStep = 6;

static std::vector<std::unique_ptr<GlyphPage>>& AllPages() {
    static std::vector<std::unique_ptr<GlyphPage>> pages;
    return pages;
}

const std::vector<std::unique_ptr<GlyphPage>>& GlyphAtlas::Pages() { return AllPages(); }

GlyphPage::Area GlyphPage::ChangedSince(size_t version) const {
    if (version >= _drawn.size()) return {};
    int left = Size, bottom = Size, right = 0, top = 0;
    for (size_t i = version; i < _drawn.size(); i++) {
        const Area& area = _drawn[i];
        left = std::min(left, area.x);
        bottom = std::min(bottom, area.y);
        right = std::max(right, area.x + area.width);
        top = std::max(top, area.y + area.height);
    }
    return {left, bottom, right - left, top - bottom};
}

bool GlyphPage::Place(int width, int height, Area& area) {
    int shelfHeight = (height + Gap + ShelfStep - 1) / ShelfStep * ShelfStep;
    auto fits = [&](const Shelf& shelf) {
        return shelf.height == shelfHeight && shelf.used + width + Gap <= Size;
    };
    auto shelf = std::find_if(_shelves.begin(), _shelves.end(), fits);
    if (shelf == _shelves.end()) {
        if (_top + shelfHeight > Size) return false;
        shelf = _shelves.insert(shelf, {_top, shelfHeight, 0});
        _top += shelfHeight;
    }
    area = {shelf->used, shelf->y, width, height};
    shelf->used += width + Gap;
    return true;
}

Glyph GlyphAtlas::Add(const GlyphPicture& picture, float advance) {
    Glyph glyph{advance};
    if (picture.texels.empty()) return glyph;

    auto& pages = AllPages();
    GlyphPage::Area area;
    // Only the last page gets new pictures. If the free corners of older pages were filled, a text would be spread over
    // many pages.
    if (pages.empty() || !pages.back()->Place(picture.width, picture.height, area)) {
        pages.push_back(std::make_unique<GlyphPage>());
        if (!pages.back()->Place(picture.width, picture.height, area)) return glyph;
    }
    GlyphPage& page = *pages.back();
    for (int y = 0; y < area.height; y++)
        std::copy_n(picture.texels.begin() + y * picture.width, picture.width,
                    page._texels.begin() + (area.y + y) * GlyphPage::Size + area.x);
    page._drawn.push_back(area);

    auto vector = [](int x, int y) { return Vec2{static_cast<float>(x), static_cast<float>(y)}; };
    glyph.page = static_cast<int>(pages.size()) - 1;
    glyph.min = vector(picture.left, picture.bottom) / GlyphPicture::TexelsPerEm;
    glyph.max = glyph.min + vector(area.width, area.height) / GlyphPicture::TexelsPerEm;
    glyph.uvMin = vector(area.x, area.y) / GlyphPage::Size;
    glyph.uvMax = glyph.uvMin + vector(area.width, area.height) / GlyphPage::Size;
    return glyph;
}
