#pragma once
#include "engine/ui/Control.h"

class BaitInfo;
class InventoryMeshIcon;
class InventoryVariantSelectorUI;
class Label;

// Shows the bait on the hook and how many the player has. A touch opens the list of the other baits.
class BaitSlot : public Control {
    COMPONENT(BaitSlot, Control)
public:
    // With an amount below 0, no number is shown. Does nothing unless something has changed.
    void SetBait(const BaitInfo* bait, int amount);

    // A finger acts at once, not when it is lifted.
    void OnPress(const PointerEvent&) override { Use(); }

protected:
    void OnClick(const PointerEvent&) override {}
    void OnUse() override;
    void OnCreate() override;

private:
    Ref<Object> _picture;
    Ref<Label> _baitAmountText;
    Ref<InventoryVariantSelectorUI> _variantSelector;

    Ref<InventoryMeshIcon> _icon;
    const BaitInfo* _bait = nullptr;
    int _amount = -1;
};
