#include "effects/ItemSkin.h"
#include "GameFramework/Chance.h"
#include <algorithm>

FIELDS(ItemSkin, Name, rarity, useSkin, isRainbowSkin, colorOffset, colorOffset2, skinAffects, noiseType,
       skinSmoothStep, skinNoiseScale, noiseRotation, uvRotation, skinUVScale, metallicMetallicness,
       metallicSmoothness, plasticMetallicness, plasticSmoothness)
FIELDS(SkinPreset, _skins)

void SkinPreset::AddSkin(const ItemSkin& skin) {
    auto same = std::ranges::find(_skins, skin.Name, &ItemSkin::Name);
    if (same == _skins.end())
        _skins.push_back(skin);
    else
        *same = skin;
}

uint8_t SkinPreset::GetRandomSkinIndex(Rarity rarity) const {
    std::vector<uint8_t> choices;
    for (size_t i = 0; i < _skins.size(); i++)
        if (_skins[i].rarity == rarity) choices.push_back(static_cast<uint8_t>(i));
    if (choices.empty()) return 0;
    int chosen = rarity == Rarity::Default ? 0 : Chance->Int(0, static_cast<int>(choices.size()));
    return choices[static_cast<size_t>(chosen)];
}
