#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

class InventoryMeshIcon;
class InventoryVariantSelectorUI;
class Item;

// Shows the skin of the held item. A touch opens the list of the other skins.
class SkinSlot : public Component, public PressHandler {
    COMPONENT(SkinSlot, Component)
public:
    void SetItem(Item* item); // does nothing unless the item has changed

    void OnPress(const PointerEvent&) override;

protected:
    void OnCreate() override;

private:
    Ref<Object> _picture;
    Ref<InventoryVariantSelectorUI> _variantSelector;

    Ref<InventoryMeshIcon> _icon;
    Ref<Item> _item;
    uint8_t _skin = 0;
};
