#pragma once
#include "engine/net/Wire.h"

class Mesh;
class SkinPreset;
struct ItemSkin;

// A skin for a kind of item or for the boat. Both are stored as numbers.
struct SlotPrize {
    uint8_t item = 0, skin = 0;
    auto Wire() { return std::tie(item, skin); }

    // All kinds of items that have skins to win.
    static std::vector<uint8_t> AvailableItems();
    static std::string NameOf(uint8_t item);
    static const SkinPreset* SkinsOf(uint8_t item); // none if the item doesn't exist or has no skins

    bool Exists() const;
    const ItemSkin& Skin() const;
    ::Mesh* Mesh() const; // of the item
};

// The prizes on the reel, and the one at which it will stop.
struct SlotRoll {
    std::vector<SlotPrize> prizes;
    uint8_t rolled = 0;
    const SlotPrize& Won() const { return prizes[rolled]; }
    auto Wire() { return std::tie(prizes, rolled); }
};
