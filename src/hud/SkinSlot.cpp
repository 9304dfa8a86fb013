#include "hud/SkinSlot.h"
#include "hud/InventoryMeshIcon.h"
#include "hud/InventoryVariantSelectorUI.h"
#include "items/Item.h"

FIELDS(SkinSlot, _picture, _variantSelector)

void SkinSlot::OnCreate() { _icon = InventoryMeshIcon::Create(*_picture); }

void SkinSlot::SetItem(Item* item) {
    if (_item == item && _skin == item->CurSkin()) return;
    if (_item != item) _variantSelector->CloseChoices();
    _item = item;
    _skin = item->CurSkin();
    _icon->Build(*item);
}

void SkinSlot::OnUse() { _variantSelector->ToggleSkinChoices(); }
