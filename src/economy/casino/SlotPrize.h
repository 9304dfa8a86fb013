#pragma once
#include "engine/net/Wire.h"

class Mesh;
class SkinPreset;
struct ItemSkin;

// A skin of some kind of thing or of the boat, by their numbers.
struct SlotPrize {
    uint8_t item = 0, skin = 0;
    auto Wire() { return std::tie(item, skin); }

    // All that has skins to be won.
    static std::vector<uint8_t> AvailableItems();
    static std::string NameOf(uint8_t item);
    static const SkinPreset* SkinsOf(uint8_t item); // none when there is no such thing, or it has no skins

    bool Exists() const;
    const ItemSkin& Skin() const;
    ::Mesh* Mesh() const; // of the thing
};

// What stands on the reel, and where that will stop.
struct SlotRoll {
    std::vector<SlotPrize> prizes;
    uint8_t rolled = 0;
    const SlotPrize& Won() const { return prizes[rolled]; }
    auto Wire() { return std::tie(prizes, rolled); }
};
