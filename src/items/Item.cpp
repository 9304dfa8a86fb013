#include "items/Item.h"
#include "core/SaveRecords.h"

FIELDS(Item, _id, _nameLocalized, _cost, _worth, _weight, _ignoredBySeagulls, _ignoredByMoneyNPC, IsQuestItem)

SavedItem Item::ItemToSavedItem(uint8_t slot, const Item* item) {
    SavedItem saved;
    if (!item) return saved;
    saved.Exists = true;
    saved.InventorySlot = slot;
    saved.ItemID = item->_id;
    saved.Weight = 1;
    item->WriteSave(saved);
    return saved;
}
