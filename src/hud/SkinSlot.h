#pragma once
#include "engine/ui/Control.h"

class Boat;
class InventoryMeshIcon;
class InventoryVariantSelectorUI;
class Item;

// Shows the skin of the held item, or of the boat while the player steers it. A touch opens the list of the other
// skins.
class SkinSlot : public Control {
    COMPONENT(SkinSlot, Control)
public:
    // Both do nothing unless something has changed.
    void SetItem(const Item& item);
    void SetBoat(const Boat& boat);

    // A finger acts at once, not when it is lifted.
    void OnPress(const PointerEvent&) override { Use(); }

protected:
    void OnClick(const PointerEvent&) override {}
    void OnUse() override;
    void OnCreate() override;

private:
    bool IsNew(const Component& owner, uint8_t skin);

    Ref<Object> _picture;
    Ref<InventoryVariantSelectorUI> _variantSelector;

    Ref<InventoryMeshIcon> _icon;
    Ref<const Component> _owner; // of the skin
    uint8_t _skin = 0;
};
