#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

class InventoryMeshIcon;
class Item;
class Label;

// One slot of the inventory bar, with a picture of what is in it. Touching it selects it.
class InventorySlot : public Component, public PressHandler {
    COMPONENT(InventorySlot, Component)
public:
    // All of these may be called again and again; only changes do something.
    void SetItem(Item* item);
    void SetSelected(bool selected);

    void OnPress(const PointerEvent&) override;

protected:
    void OnCreate() override;

private:
    struct Look {
        Ref<Item> item;
        float cookness = 0;
        uint8_t skin = 0;
        bool operator==(const Look&) const = default;
    };
    void UpdateLook();

    Ref<Object> _slot;    // what rises when it is selected
    Ref<Object> _outline; // shows while it is
    Ref<Object> _picture;
    Ref<Label> _itemText; // the name of what has no model

    Ref<InventoryMeshIcon> _icon;
    Ref<Item> _item;
    Look _shown;
    bool _isEmpty = true, _isSelected = false;
};
