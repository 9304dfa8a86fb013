#include "economy/casino/SlotPrize.h"
#include "boat/Boat.h"
#include "core/GameInfo.h"
#include "core/SaveManager.h"
#include "effects/ItemSkin.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "items/Item.h"
#include "texts/LocalizationManager.h"

static constexpr uint8_t BoatItem = SaveManager::BoatAsItem;

static const Boat& TheBoat() { return *Assets::Load<Template>("Boat/Boat")->Get<Boat>(); }

std::vector<uint8_t> SlotPrize::AvailableItems() {
    std::vector<uint8_t> items{BoatItem};
    for (const Item* item : GameInfo::GetAllSpawnables())
        if (item->SkinPreset()) items.push_back(item->ID());
    return items;
}

std::string SlotPrize::NameOf(uint8_t item) {
    return item == BoatItem ? LocalizationManager::BoatLocalized() : GameInfo::IDToItem(item)->GetName();
}

const SkinPreset* SlotPrize::SkinsOf(uint8_t item) {
    if (item == BoatItem) return TheBoat().SkinPreset();
    const Item* kind = GameInfo::IDToItem(item);
    return kind ? kind->SkinPreset() : nullptr;
}

bool SlotPrize::Exists() const {
    const SkinPreset* skins = SkinsOf(item);
    return skins && skin < skins->Skins().size();
}

const ItemSkin& SlotPrize::Skin() const { return SkinsOf(item)->Skins()[skin]; }

::Mesh* SlotPrize::Mesh() const {
    if (item != BoatItem) return GameInfo::IDToItem(item)->InventoryMesh();
    return TheBoat().SkinRenderer()->Get<MeshRenderer>()->GetMesh();
}
