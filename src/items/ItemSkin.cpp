#include "items/ItemSkin.h"

FIELDS(ItemSkin, Name, rarity, useSkin, isRainbowSkin, colorOffset, colorOffset2, skinAffects, noiseType,
       skinSmoothStep, skinNoiseScale, noiseRotation, uvRotation, skinUVScale, metallicMetallicness,
       metallicSmoothness, plasticMetallicness, plasticSmoothness)
FIELDS(SkinPreset, _skins)
