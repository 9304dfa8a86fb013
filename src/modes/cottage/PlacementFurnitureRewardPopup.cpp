#include "modes/cottage/PlacementFurnitureRewardPopup.h"
#include "audio/AudioManager.h"
#include "engine/core/Format.h"
#include "engine/scene/Methods.h"
#include "engine/ui/Label.h"
#include "hud/InventoryMeshIcon.h"
#include "modes/cottage/PlacementCatalog.h"

FIELDS(PlacementFurnitureRewardPopup, _window, _furnitureIcon, _furnitureName, _amountText)
METHODS(PlacementFurnitureRewardPopup, Close)

void PlacementFurnitureRewardPopup::OnCreate() {
    _picture = InventoryMeshIcon::Create(*_furnitureIcon);
    PlacementFurnitureRewardService::FurnitureRewardGranted->Add(
        this, [this](const PlacementFurnitureRewardResult& reward) { _queue.push_back(reward); });
}

void PlacementFurnitureRewardPopup::OnFrame() {
    if (_queue.empty() || _window->IsSwitchedOn()) return;
    PlacementFurnitureRewardResult reward = _queue.front();
    _queue.pop_front();
    _picture->Build(reward.Furniture->Model, {});
    _furnitureName->SetText(reward.Furniture->DisplayName);
    _amountText->SetText(Format("× {}", reward.Amount));
    _window->SetActive(true);
    AudioManager::PlayGlobalClip("Win");
}
