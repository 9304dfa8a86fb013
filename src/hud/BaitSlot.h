#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

class BaitInfo;
class InventoryMeshIcon;
class InventoryVariantSelectorUI;
class Label;

// Shows the bait that is on the hook, and how many the player has of it. Touching it offers the others.
class BaitSlot : public Component, public PressHandler {
    COMPONENT(BaitSlot, Component)
public:
    // Less than 0: not to be counted. Only changes do something.
    void SetBait(const BaitInfo* bait, int amount);

    void OnPress(const PointerEvent&) override;

protected:
    void OnCreate() override;

private:
    Ref<Object> _picture;
    Ref<Label> _baitAmountText;
    Ref<InventoryVariantSelectorUI> _variantSelector;

    Ref<InventoryMeshIcon> _icon;
    const BaitInfo* _bait = nullptr;
    int _amount = -1;
};
