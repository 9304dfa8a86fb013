/*
 * Turns the outlines of a font file into glyph pictures through FreeType and places them in the
 * atlas. Find draws one character on demand, while Warm handles a whole set and keeps its pictures
 * in the disk cache. Both share one map of glyphs, so a character takes its place in the atlas
 * once per face. The shape and the picture are reused from one drawing to the next.
 */
#include "engine/text/FontFace.h"
#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include "engine/data/Cache.h"
#include <cstring>
#include <filesystem>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

// Add 1 when a change makes glyphs look different, so that older ones in the cache aren't used.
static constexpr uint64_t DrawingVersion = 1;
static constexpr const char* SystemFolder = "/usr/share/fonts/";

static std::string FindFile(const std::string& name) {
    // The game's own folder comes first, so a font put there wins over one of the system with the
    // same name.
    for (const std::string& folder : {Assets::Folder() + "/Fonts/", std::string(SystemFolder)}) {
        std::error_code error;
        if (std::filesystem::is_regular_file(folder + name, error)) return folder + name;
    }
    return "";
}

FontFace* FontFace::Open(const std::string& file, int index) {
    static std::unordered_map<std::string, std::unique_ptr<FontFace>> faces;
    // The entry starts as null and stays so if loading fails. Later calls return that null without
    // searching or logging again.
    auto [entry, isNew] = faces.try_emplace(Format("{}:{}", file, index));
    if (!isNew) return entry->second.get();

    std::string path = FindFile(file);
    // The constructor is private, so make_unique can't call it. If loading fails, the destructor
    // releases whatever was already opened.
    std::unique_ptr<FontFace> face(new FontFace());
    if (path.empty())
        LogError("The font {} is missing: install its package, or put it into {}/Fonts", file,
                 Assets::Folder());
    else if (!face->Load(path, index))
        LogError("The font {} can't be read, or has no face {}", path, index);
    else
        entry->second = std::move(face);
    return entry->second.get();
}

bool FontFace::Load(const std::string& path, int index) {
    if (FT_Init_FreeType(&_library) || FT_New_Face(_library, path.c_str(), index, &_face)) return false;
    // Fonts made of bitmaps have no outlines to follow, and the size of an em is a divisor below.
    if (!FT_IS_SCALABLE(_face) || _face->units_per_EM == 0) return false;
    float em = _face->units_per_EM;
    _ascent = _face->ascender / em;
    // FreeType counts downwards as negative: -250 of 1000 units becomes a descent of 0.25 em.
    _descent = -_face->descender / em;
    std::error_code error;
    std::string file = std::filesystem::path(path).filename();
    // Part of every cache key of this face. A file with another name, face number or size, or a
    // new DrawingVersion, leads to other cache entries.
    _identity =
        HashBytes(Format("{}:{}:{}", file, index, std::filesystem::file_size(path, error)), DrawingVersion);
    return true;
}

FontFace::~FontFace() {
    // The face must go first, because closing the library destroys the faces that are still open
    // in it.
    if (_face) FT_Done_Face(_face);
    if (_library) FT_Done_FreeType(_library);
}

namespace {
// Follows an outline in the font's own units.
struct Tracer {
    GlyphShape& shape;
    float scale;

    static Vec2 Point(const FT_Vector* point, void* to) {
        float scale = static_cast<Tracer*>(to)->scale;
        return Vec2{static_cast<float>(point->x), static_cast<float>(point->y)} * scale;
    }
    // FreeType hands its last argument through to these functions, here the Tracer. Returning 0
    // tells it to go on with the outline.
    static int Move(const FT_Vector* a, void* to) {
        static_cast<Tracer*>(to)->shape.MoveTo(Point(a, to));
        return 0;
    }
    static int Line(const FT_Vector* a, void* to) {
        static_cast<Tracer*>(to)->shape.LineTo(Point(a, to));
        return 0;
    }
    static int Conic(const FT_Vector* a, const FT_Vector* b, void* to) {
        static_cast<Tracer*>(to)->shape.CurveTo(Point(a, to), Point(b, to));
        return 0;
    }
    static int Cubic(const FT_Vector* a, const FT_Vector* b, const FT_Vector* c, void* to) {
        static_cast<Tracer*>(to)->shape.CurveTo(Point(a, to), Point(b, to), Point(c, to));
        return 0;
    }
};
} // namespace

bool FontFace::Draw(uint32_t character, GlyphPicture& picture, float& advance) {
    // Index 0 stands for a character that the font doesn't have.
    FT_UInt index = FT_Get_Char_Index(_face, character);
    // Without scaling, all measures stay in the font's units: an advance of 600 in an em of 1000
    // becomes 0.6.
    if (!index || FT_Load_Glyph(_face, index, FT_LOAD_NO_SCALE)) return false;
    float em = _face->units_per_EM;
    advance = static_cast<float>(_face->glyph->metrics.horiAdvance) / em;

    static constexpr FT_Outline_Funcs functions{
        Tracer::Move, Tracer::Line, Tracer::Conic, Tracer::Cubic, 0, 0};
    _shape.Clear();
    Tracer tracer{_shape, GlyphPicture::TexelsPerEm / em};
    FT_Outline_Decompose(&_face->glyph->outline, &functions, &tracer);
    _shape.Draw(picture);
    return true;
}

const Glyph* FontFace::Find(uint32_t character) {
    // The entry is made before drawing, so a character that the face lacks stays as null and isn't
    // tried again. Glyphs are held by pointer, so those handed out stay valid when the map grows.
    auto [entry, isNew] = _glyphs.try_emplace(character);
    float advance = 0;
    if (isNew && Draw(character, _picture, advance))
        entry->second = std::make_unique<Glyph>(GlyphAtlas::Add(_picture, advance));
    return entry->second.get();
}

namespace {
// Stands in the cache before the texels of each glyph.
struct StoredGlyph {
    // Written to the cache just as it lies in memory, 24 bytes, then one byte for each texel: a
    // picture of 10 by 12 takes 144. After a change to these fields DrawingVersion must grow, or
    // old entries would be read in the wrong layout.
    uint32_t character;
    float advance;
    int32_t left, bottom, width, height;
};
} // namespace

void FontFace::Warm(const std::u32string& characters) {
    std::string_view text(reinterpret_cast<const char*>(characters.data()),
                          characters.size() * sizeof(char32_t));
    uint64_t key = HashBytes(text, _identity);
    std::string bytes;
    // If the cached bytes turn out to be broken halfway, the glyphs restored so far stay, and
    // everything is drawn and stored again.
    if (ReadCache("glyphs", key, bytes) && Restore(bytes)) return;

    bytes.clear();
    for (uint32_t character : characters) {
        StoredGlyph stored{character};
        // Characters that the face lacks are left out of the cache.
        if (!Draw(character, _picture, stored.advance)) continue;
        stored.left = _picture.left;
        stored.bottom = _picture.bottom;
        stored.width = _picture.width;
        stored.height = _picture.height;
        bytes.append(reinterpret_cast<const char*>(&stored), sizeof stored);
        bytes.append(_picture.texels.begin(), _picture.texels.end());
    }
    WriteCache("glyphs", key, bytes);
    // New pictures take the same way into the atlas as cached ones.
    Restore(bytes);
}

bool FontFace::Restore(std::string_view bytes) {
    while (!bytes.empty()) {
        StoredGlyph stored;
        if (bytes.size() < sizeof stored) return false;
        std::memcpy(&stored, bytes.data(), sizeof stored);
        bytes.remove_prefix(sizeof stored);
        size_t count = size_t(stored.width) * stored.height;
        // Checked before any texel is read. A count beyond the remaining bytes means that the
        // entry was cut short.
        if (stored.width < 0 || stored.width > GlyphPage::Size || stored.height < 0 ||
            stored.height > GlyphPage::Size || count > bytes.size())
            return false;
        auto [entry, isNew] = _glyphs.try_emplace(stored.character);
        // A known character keeps its glyph, because others may hold a pointer to it. Its texels
        // are still skipped below, to reach the next entry.
        if (isNew) {
            _picture = {stored.left, stored.bottom, stored.width, stored.height, {}};
            _picture.texels.assign(bytes.begin(), bytes.begin() + count);
            entry->second = std::make_unique<Glyph>(GlyphAtlas::Add(_picture, stored.advance));
        }
        bytes.remove_prefix(count);
    }
    return true;
}
