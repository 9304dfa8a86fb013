#pragma once
#include "engine/data/Asset.h"
#include "items/ItemInfoWeight.h"
#include "texts/LocalizedString.h"

class Mesh;

// A kind of bait and what it catches: data/Baits/Worm.bait.json. Where players own, select and buy baits, the place in
// GameInfo::AllBaits stands for the bait.
class BaitInfo : public Asset {
    RECORD_ASSET(BaitInfo, ".bait.json")
public:
    const std::string& NameLocalized() const { return _nameLocalized.Text(); }
    const std::string& Description() const { return _descriptionLocalized.Text(); }
    int Cost() const { return _cost; }
    float LostOnBaitChance() const { return _lostOnBaitChance; }
    Vec2 CatchTimeMinMax() const { return _catchTimeMinMax; }
    bool RequireReelingToCatch() const { return _requireReelingToCatch; }
    const std::vector<ItemInfoWeight>& ItemWeights() const { return _itemWeights; }

    ::Mesh* Mesh() const { return _mesh; }        // the model's origin is tied to the line
    Vec3 HookPoint() const { return _hookPoint; } // the catch hangs here; in the model's space
    Vec3 InventoryMeshRot() const { return _inventoryRot; }

private:
    LocalizedString _nameLocalized, _descriptionLocalized;
    int _cost = 0;
    float _lostOnBaitChance = 100;      // percent; chance to lose the bait each time a catch is taken off
    Vec2 _catchTimeMinMax{5, 15};       // seconds in the water until something bites
    bool _requireReelingToCatch = true; // the bait only works while it is dragged; some rods don't need that
    std::vector<ItemInfoWeight> _itemWeights;
    ::Mesh* _mesh = nullptr;
    Vec3 _hookPoint{0, -0.08f, 0};
    Vec3 _inventoryRot;
};
