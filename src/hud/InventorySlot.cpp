#include "hud/InventorySlot.h"
#include "GameFramework/UI/Appear.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "hud/InventoryMeshIcon.h"
#include "items/Item.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"

FIELDS(InventorySlot, _slot, _outline, _itemText)

static constexpr float Rise = 20, SelectSeconds = 0.25f;
static constexpr float IconVanishSeconds = 0.15f;

void InventorySlot::OnCreate() {
    HudSlot::OnCreate();
    _picture->SetLocalScale({});
}

void InventorySlot::SetItem(Item* item) {
    // The old item may have been destroyed, so compare _isEmpty as well.
    if (item == _item && !item == _isEmpty) return UpdateLook();
    _item = item;
    _isEmpty = !item;
    _itemText->SetText(item && !item->Mesh() ? item->GetName() : "");
    Tween::Cancel(_picture);
    if (!item) {
        Tween::Scale(_picture, {}, IconVanishSeconds).Ease(Ease::InBack);
        return;
    }
    UpdateLook();
    Appear::PopUp(_picture);
}

// An item can be cooked, or get a skin, while it is in the slot.
void InventorySlot::UpdateLook() {
    if (!_item) return;
    Look look{_item, _item->Cookness(), _item->CurSkin()};
    if (look == std::exchange(_shown, look)) return;
    _icon->Build(*_item);
}

void InventorySlot::SetSelected(bool selected) {
    if (selected == _isSelected) return;
    _isSelected = selected;
    _outline->SetActive(selected);
    Tween::Cancel(_slot);
    Tween::MoveLocal(_slot, Vec3::Up * (selected ? Rise : 0), SelectSeconds)
        .Ease(selected ? Ease::OutBack : Ease::OutQuad);
}

void InventorySlot::OnUse() {
    const Player* player = *Player::LocalPlayer;
    if (player && !player->HandsAreBusy()) player->Inventory()->LocalTrySelectSlot(object.SiblingIndex());
}
