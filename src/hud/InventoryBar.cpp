#include "hud/InventoryBar.h"
#include "engine/core/Format.h"
#include "engine/scene/Template.h"
#include "fishing/FishingRod.h"
#include "hud/BaitSlot.h"
#include "hud/InventorySlot.h"
#include "hud/InventoryVariantSelectorUI.h"
#include "hud/SkinSlot.h"
#include "items/Item.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "player/PlayerInventory.h"

FIELDS(InventoryBar, _slotTemplate, _baitSlot, _skinSlot)

void InventoryBar::OnCreate() {
    for (int slot = 1; slot <= PlayerInventory::SlotCount; slot++) {
        Object* copy = Instantiate(_slotTemplate, &object);
        copy->SetName(Format("Slot {}", slot));
        copy->SetSiblingIndex(slot - 1); // the bait comes last
        _slots.push_back(copy->Get<InventorySlot>());
    }
}

void InventoryBar::OnFrame() {
    const Player* player = *Player::LocalPlayer;
    if (!player) return;
    const PlayerInventory& inventory = *player->Inventory();
    for (int slot = 0; slot < PlayerInventory::SlotCount; slot++) {
        _slots[slot]->object.SetActive(slot < inventory.GetTotalSlots());
        _slots[slot]->SetItem(inventory.GetItem(slot));
        _slots[slot]->SetSelected(slot == inventory.LocalCurSlot() && inventory.GetItem(slot));
    }
    const FishingRod* rod = FishingRod::HeldBy(*player);
    _baitSlot->object.SetActive(rod);
    uint8_t bait = inventory.CurBait();
    if (rod) _baitSlot->SetBait(rod->GetCurBait(), bait ? inventory.GetOwnedBaitAmount(bait) : -1);

    Item* held = player->Holding()->HeldItem();
    if (held != std::exchange(_held, held))
        _skinSlot->object.SetActive(held && InventoryVariantSelectorUI::HasSkinChoices(*held));
    if (_skinSlot->object.IsActive()) _skinSlot->SetItem(held);
}
