#include "modes/cottage/PlacementWarehouseItemUI.h"
#include "engine/core/Format.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "hud/InventoryMeshIcon.h"
#include "modes/cottage/PlacementCatalog.h"
#include "modes/cottage/PlacementFurnitureStorage.h"
#include "texts/LocalizationManager.h"
#include <tuple>

FIELDS(PlacementWarehouseItemUI, _icon, _adIcon, _name, _count, _activeColor, _inactiveColor)

void PlacementWarehouseItemUI::Bind(const PlacementDefinition& furniture) {
    _furniture = &furniture;
    _name->SetText(furniture.DisplayName);
    InventoryMeshIcon::Create(*_icon)->Build(furniture.Model, {});
}

void PlacementWarehouseItemUI::Refresh() {
    _owned = PlacementFurnitureStorage::GetOwnedCount(_furniture->Id);
    _available = PlacementFurnitureStorage::GetAvailableCount(_furniture->Id);
    Get<Graphic>()->SetColor(_available > 0 ? _activeColor : _inactiveColor);
    _adIcon->SetActive(_available <= 0);
    if (_available > 0)
        _count->SetText(Format("×{}", _available));
    else
        _count->SetText(LocalizationManager::Text(_owned > 0 ? "FurnitureAllPlaced" : "FurnitureForAd"));
}

bool PlacementWarehouseItemUI::ComesBefore(const PlacementWarehouseItemUI& other) const {
    return std::tie(other._available, other._owned, _furniture->DisplayName) <
           std::tie(_available, _owned, other._furniture->DisplayName);
}

Button& PlacementWarehouseItemUI::GetButton() const { return *Get<Button>(); }
