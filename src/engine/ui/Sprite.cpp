#include "engine/ui/Sprite.h"
#include "engine/core/Log.h"
#include "engine/graphics/Texture.h"

namespace {
// The content of a sprite file.
struct SpritePlan {
    RECORD(SpritePlan)
    Texture* texture = nullptr;
    Vec4 area;
    Vec4 border;
    float density = 1;
};
} // namespace
FIELDS(SpritePlan, texture, area, border, density)

const AssetKind Sprite::Kind{
    ".sprite.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
        SpritePlan plan;
        if (!ReadRecordAsset(SpritePlan::TypeInfo, &plan, file)) return nullptr;
        if (!plan.texture) {
            LogError("{}: a sprite needs a texture", file.name);
            return nullptr;
        }
        Vec2 corner{plan.area.x, plan.area.y}, size{plan.area.z, plan.area.w};
        if (size == Vec2())
            size = {static_cast<float>(plan.texture->Width()), static_cast<float>(plan.texture->Height())};
        return Cut(plan.texture, {corner, corner + size}, plan.border, plan.density);
    }};

std::unique_ptr<Sprite> Sprite::Cut(Texture* texture, const Rect& area, Vec4 border, float density) {
    auto sprite = std::make_unique<Sprite>();
    sprite->_texture = texture;
    sprite->_area = area;
    sprite->_border = border;
    sprite->_density = std::max(density, 0.01f);
    return sprite;
}

Sprite* Sprite::Find(std::string_view path) {
    if (auto* sprite = Assets::Load<Sprite>(path)) return sprite;
    auto* texture = Assets::Load<Texture>(path);
    if (!texture) return nullptr;
    Vec2 size{static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    return Assets::Add(path, Cut(texture, {{}, size}));
}

Sprite* Sprite::Load(std::string_view path) {
    Sprite* sprite = Find(path);
    if (!sprite) LogWarning("There is no picture \"{}\"; a plain box is shown", path);
    return sprite;
}

Sprite* Sprite::Cell(std::string_view sheet, int columns, int rows, int index) {
    std::string path = Format("{}/{}x{}/{}", sheet, columns, rows, index);
    if (auto* known = Assets::Load<Sprite>(path)) return known;
    auto* texture = Assets::Load<Texture>(sheet);
    if (!texture || index < 0 || index >= columns * rows) return nullptr;
    Vec2 size{static_cast<float>(texture->Width() / columns), static_cast<float>(texture->Height() / rows)};
    Vec2 corner =
        size * Vec2{static_cast<float>(index % columns), static_cast<float>(rows - 1 - index / columns)};
    return Assets::Add(path, Cut(texture, {corner, corner + size}));
}

Rect Sprite::Uv(const Rect& part) const {
    Vec2 size{static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())};
    auto at = [&](Vec2 share) {
        return Vec2{(_area.min.x + _area.Size().x * share.x) / size.x,
                    (_area.min.y + _area.Size().y * share.y) / size.y};
    };
    return {at(part.min), at(part.max)};
}

bool ValueTraits<Sprite*>::Read(Sprite*& value, const Json& json, ReadContext& context) {
    value = json.Text().empty() ? nullptr : Sprite::Find(json.Text());
    return value || json.Text().empty() ||
           context.Report(json, "there is no picture \"" + json.Text() + "\"");
}

void ValueTraits<Sprite*>::Write(Sprite* const& value, JsonWriter& writer) {
    writer.Text(value ? value->Path() : "");
}

void ValueTraits<Sprite*>::Preload(const Json& json) { Sprite::Find(json.Text()); }
