#pragma once
#include "engine/text/GlyphShape.h"
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

struct FT_LibraryRec_;
struct FT_FaceRec_;

// One face of a font file. Its characters are drawn when they are first asked for.
class FontFace {
public:
    // Returns the same object for each call with the same face. Null if the file can't be used, which is reported once.
    static FontFace* Open(const std::string& file, int index);
    ~FontFace();
    FontFace(const FontFace&) = delete;

    // Null if the face doesn't have the character.
    const Glyph* Find(uint32_t character);
    // Draws these characters now, or reads them from the cache of an earlier start.
    void Warm(const std::u32string& characters);

    float Ascent() const { return _ascent; }   // from the baseline to the line's top, in em
    float Descent() const { return _descent; } // from the baseline to the line's bottom, in em

private:
    FontFace() = default;
    bool Load(const std::string& path, int index);
    bool Draw(uint32_t character, GlyphPicture& picture, float& advance);
    bool Restore(std::string_view bytes); // false if Warm hasn't stored these bytes

    FT_LibraryRec_* _library = nullptr;
    FT_FaceRec_* _face = nullptr;
    float _ascent = 0, _descent = 0;
    uint64_t _identity = 0;
    GlyphShape _shape;
    GlyphPicture _picture;
    std::unordered_map<uint32_t, std::unique_ptr<Glyph>> _glyphs; // null for characters that the face doesn't have
};
