#pragma once
#include "engine/ui/Control.h"

class InventoryMeshIcon;
class InventoryVariantSelectorUI;
class Item;

// Shows the skin of the held item. A touch opens the list of the other skins.
class SkinSlot : public Control {
    COMPONENT(SkinSlot, Control)
public:
    void SetItem(Item* item); // does nothing unless the item has changed

    // A finger acts at once, not when it is lifted.
    void OnPress(const PointerEvent&) override { Use(); }

protected:
    void OnClick(const PointerEvent&) override {}
    void OnUse() override;
    void OnCreate() override;

private:
    Ref<Object> _picture;
    Ref<InventoryVariantSelectorUI> _variantSelector;

    Ref<InventoryMeshIcon> _icon;
    Ref<Item> _item;
    uint8_t _skin = 0;
};
