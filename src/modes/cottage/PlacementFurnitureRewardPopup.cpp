#include "modes/cottage/PlacementFurnitureRewardPopup.h"
#include "audio/AudioManager.h"
#include "engine/core/Format.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "hud/InventoryMeshIcon.h"
#include "modes/cottage/PlacementCatalog.h"
#include "modes/cottage/PlacementFurnitureRewardService.h"

FIELDS(PlacementFurnitureRewardPopup, _furnitureIcon, _furnitureName, _amountText, _takeButton)

void PlacementFurnitureRewardPopup::OnCreate() {
    _picture = InventoryMeshIcon::Create(*_furnitureIcon);
    SetCloseBtn(*_takeButton);
}

void PlacementFurnitureRewardPopup::Open(const Datas& datas) {
    UIBase::Open(datas);
    auto reward = std::any_cast<PlacementFurnitureRewardResult>(datas.at(0));
    _picture->Build(reward.Furniture->Model, {});
    _furnitureName->SetText(reward.Furniture->DisplayName);
    _amountText->SetText(Format("× {}", reward.Amount));
    AudioManager::PlayGlobalClip("Win");
    Control::LetKeysRest(); // a second press on "Buy" would hide the furniture before anybody has seen it
}
