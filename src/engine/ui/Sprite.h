#pragma once
#include "engine/data/Asset.h"
#include "engine/math/Rect.h"

class Texture;

// A picture for screens: a texture or a part of one. Any texture can be loaded as a sprite. A file like
// Button.sprite.json names a part of a texture: {"texture": "GuideUI/Buttons", "area": [0, 0, 300, 120], "border": [30,
// 30, 30, 30], "density": 2}
class Sprite : public Asset {
public:
    static const AssetKind Kind;

    // `area` is in pixels from the lower left corner. `border` (left, bottom, right, top) isn't stretched. `density` is
    // in pixels for each unit of a screen.
    static std::unique_ptr<Sprite> Cut(Texture* texture, const Rect& area, Vec4 border = {},
                                       float density = 1);
    // The sprite of the file with that path, or the whole texture. Null if there is neither.
    static Sprite* Find(std::string_view path);
    // The same, for a picture that must exist: if it doesn't, the log names it.
    static Sprite* Load(std::string_view path);
    // One of the equal cells of a texture, counted row by row from the upper left one. Null without the texture.
    static Sprite* Cell(std::string_view sheet, int columns, int rows, int index);

    Texture* GetTexture() const { return _texture; }
    Vec2 Size() const { return _area.Size(); }
    Vec4 Border() const { return _border; }
    bool HasBorder() const { return _border != Vec4(); }
    float Density() const { return _density; }
    // The texture coordinates of a part of the sprite, whose corners are 0, 0 and 1, 1.
    Rect Uv(const Rect& part = {{0, 0}, {1, 1}}) const;

private:
    Texture* _texture = nullptr;
    Rect _area;
    Vec4 _border;
    float _density = 1;
};

// Data files can name sprite files and whole textures.
template<> struct ValueTraits<Sprite*> {
    static bool Read(Sprite*& value, const Json& json, ReadContext& context);
    static void Write(Sprite* const& value, JsonWriter& writer);
    static void Preload(const Json& json);
};
