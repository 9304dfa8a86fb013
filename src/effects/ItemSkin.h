#pragma once
#include "engine/data/Asset.h"

ENUM(Rarity, Default, Common, Rare, Legendary)
// Which part of an item a skin colors: the parts that look like metal, the spots on them, or the whole item.
ENUM(SkinAffects, OnlyMetallic, OnlyMetallicNoise, Everything)
ENUM(SkinNoise, GradientNoise, Checkerboard, Voronoi)

// A skin for an item. Shaders/Item.glsl explains the numbers; a skin with default values changes nothing.
struct ItemSkin {
    RECORD(ItemSkin)
    std::string Name;
    Rarity rarity = Rarity::Default;

    bool useSkin = false, isRainbowSkin = false;
    Vec2 colorOffset, colorOffset2;
    SkinAffects skinAffects = SkinAffects::OnlyMetallic;

    SkinNoise noiseType = SkinNoise::GradientNoise;
    Vec2 skinSmoothStep{0.4f, 0.6f};
    float skinNoiseScale = 10, noiseRotation = 0;
    float uvRotation = 0;
    Vec2 skinUVScale = {1, 1};

    float metallicMetallicness = 0, metallicSmoothness = 0;
    float plasticMetallicness = 0, plasticSmoothness = 0;
};

inline const std::string& NameOfSkin(const ItemSkin& skin) { return skin.Name; }

// The skins of one kind of item, in a file like data/Skins/Tools.skins.json. Messages use the place in the
// list; the first skin is the standard look, which everybody has.
class SkinPreset : public Asset {
    RECORD_ASSET(SkinPreset, ".skins.json")
public:
    const std::vector<ItemSkin>& Skins() const { return _skins; }
    // The index of a random skin of that rarity, but always of the first default one; 0 when there is none.
    uint8_t GetRandomSkinIndex(Rarity rarity) const;
    std::string NameOf(uint8_t skin) const { return skin < _skins.size() ? _skins[skin].Name : ""; }
    // For tools that make skins: takes the place of the skin with the same name, or comes last. The numbers of all other
    // skins stay.
    void AddSkin(const ItemSkin& skin);

private:
    std::vector<ItemSkin> _skins;
};
