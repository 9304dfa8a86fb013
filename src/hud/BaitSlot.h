#pragma once
#include "hud/HudSlot.h"

class BaitInfo;
class InventoryVariantSelectorUI;
class Label;

// Shows the bait on the hook and how many the player has. A touch opens the list of the other baits.
class BaitSlot : public HudSlot {
    COMPONENT(BaitSlot, HudSlot)
public:
    // With an amount below 0, no number is shown. Does nothing unless something has changed.
    void SetBait(const BaitInfo* bait, int amount);

protected:
    void OnUse() override;

private:
    Ref<Label> _baitAmountText;
    Ref<InventoryVariantSelectorUI> _variantSelector;
    const BaitInfo* _bait = nullptr;
    int _amount = -1;
};
