#include "hud/BaitSlot.h"
#include "GameFramework/UI/Appear.h"
#include "engine/ui/Label.h"
#include "fishing/BaitInfo.h"
#include "hud/InventoryMeshIcon.h"
#include "hud/InventoryVariantSelectorUI.h"

FIELDS(BaitSlot, _baitAmountText, _variantSelector)

void BaitSlot::SetBait(const BaitInfo* bait, int amount) {
    if (std::exchange(_amount, amount) != amount)
        _baitAmountText->SetText(amount < 0 ? "" : std::to_string(amount));
    if (std::exchange(_bait, bait) == bait) return;
    _variantSelector->CloseChoices(); // closes the list, in which the last bait is still marked as chosen
    _icon->Build(bait->Mesh(), bait->InventoryMeshRot());
    Appear::PopUp(_picture);
}

void BaitSlot::OnUse() { _variantSelector->ToggleBaitChoices(); }
