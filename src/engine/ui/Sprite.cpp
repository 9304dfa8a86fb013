#include "engine/ui/Sprite.h"
#include "engine/core/Log.h"
#include "engine/graphics/Texture.h"

namespace {
// What a sprite file says.
struct SpritePlan {
    RECORD(SpritePlan)
    Texture* texture = nullptr;
    Vec4 area;
    Vec4 border;
};
} // namespace
FIELDS(SpritePlan, texture, area, border)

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
        return Cut(plan.texture, {corner, corner + size}, plan.border);
    }};

std::unique_ptr<Sprite> Sprite::Cut(Texture* texture, const Rect& area, Vec4 border) {
    auto sprite = std::make_unique<Sprite>();
    sprite->_texture = texture;
    sprite->_area = area;
    sprite->_border = border;
    return sprite;
}

Sprite* Sprite::Load(std::string_view path) {
    if (auto* sprite = Assets::Load<Sprite>(path)) return sprite;
    auto* texture = Assets::Load<Texture>(path);
    if (!texture) return nullptr;
    Vec2 size{static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    return Assets::Add(path, Cut(texture, {{}, size}));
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
    value = json.Text().empty() ? nullptr : Sprite::Load(json.Text());
    return value || json.Text().empty() || context.Report(json, "there is no picture \"" + json.Text() + "\"");
}

void ValueTraits<Sprite*>::Write(Sprite* const& value, JsonWriter& writer) { writer.Text(value ? value->Path() : ""); }

void ValueTraits<Sprite*>::Preload(const Json& json) { Sprite::Load(json.Text()); }
