#pragma once
#include "engine/data/Asset.h"
#include "engine/math/Rect.h"

class Texture;

// A picture for screens: a texture or a part of it. Any texture can be loaded as a sprite; a file like
// Button.sprite.json cuts one: {"texture": "GuideUI/Buttons", "area": [0, 0, 300, 120], "border": [30, 30, 30, 30],
// "density": 2}
class Sprite : public Asset {
public:
    static const AssetKind Kind;

    // `area` in pixels from the lower left corner; `border` left, bottom, right, top: what isn't stretched; `density`
    // in pixels for each unit of a screen.
    static std::unique_ptr<Sprite> Cut(Texture* texture, const Rect& area, Vec4 border = {},
                                       float density = 1);
    // The whole texture of that path, or what its sprite file says. None when there is neither.
    static Sprite* Load(std::string_view path);
    // One of the equal cells of a sheet, counted row by row from the upper left one. None without the sheet.
    static Sprite* Cell(std::string_view sheet, int columns, int rows, int index);

    Texture* GetTexture() const { return _texture; }
    Vec2 Size() const { return _area.Size(); }
    Vec4 Border() const { return _border; }
    bool HasBorder() const { return _border != Vec4(); }
    float Density() const { return _density; }
    // Texture coordinates of a part given in shares of the sprite.
    Rect Uv(const Rect& part = {{0, 0}, {1, 1}}) const;

private:
    Texture* _texture = nullptr;
    Rect _area;
    Vec4 _border;
    float _density = 1;
};

// In data files any picture can be named, cut or whole.
template<> struct ValueTraits<Sprite*> {
    static bool Read(Sprite*& value, const Json& json, ReadContext& context);
    static void Write(Sprite* const& value, JsonWriter& writer);
    static void Preload(const Json& json);
};
