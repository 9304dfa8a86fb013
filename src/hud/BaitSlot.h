#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

class BaitInfo;
class InventoryMeshIcon;
class InventoryVariantSelectorUI;
class Label;

// Shows the bait on the hook and how many the player has. A touch opens the list of the other baits.
class BaitSlot : public Component, public PressHandler {
    COMPONENT(BaitSlot, Component)
public:
    // With an amount below 0, no number is shown. Does nothing unless something has changed.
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
