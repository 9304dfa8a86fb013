#pragma once
#include "hud/HudSlot.h"

class Item;
class Label;

// A slot of the inventory bar, with a picture of its item. A touch selects the slot.
class InventorySlot : public HudSlot {
    COMPONENT(InventorySlot, HudSlot)
public:
    // These functions can be called in each frame; they do nothing unless something has changed.
    void SetItem(Item* item);
    void SetSelected(bool selected);

protected:
    void OnUse() override;
    void OnCreate() override;

private:
    struct Look {
        Ref<Item> item;
        float cookness = 0;
        uint8_t skin = 0;
        bool operator==(const Look&) const = default;
    };
    void UpdateLook();

    Ref<Object> _slot;    // the part that rises when the slot is selected
    Ref<Object> _outline; // shown while the slot is selected
    Ref<Label> _itemText; // the item's name, if the item has no model
    Ref<Item> _item;
    Look _shown;
    bool _isEmpty = true, _isSelected = false;
};
