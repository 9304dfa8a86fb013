#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

class InventoryMeshIcon;
class InventoryVariantSelectorUI;
class Item;

// Shows the skin of the thing in the hands. Touching it offers the others.
class SkinSlot : public Component, public PressHandler {
    COMPONENT(SkinSlot, Component)
public:
    void SetItem(Item* item); // only changes do something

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
