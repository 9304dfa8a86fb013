#include "modes/cottage/PlacementWarehouseItemUI.h"
#include "engine/core/Format.h"
#include "engine/ui/Label.h"
#include "hud/InventoryMeshIcon.h"
#include "modes/cottage/PlacementCatalog.h"
#include "modes/cottage/PlacementFurnitureStorage.h"
#include "texts/LocalizationManager.h"
#include <tuple>

FIELDS(PlacementWarehouseItemUI, _icon, _adIcon, _name, _count, _activeColor, _inactiveColor)

void PlacementWarehouseItemUI::SetInfo(const PlacementDefinition* const& furniture) {
    UIItem::SetInfo(furniture);
    _name->SetText(furniture->DisplayName);
    InventoryMeshIcon::Create(*_icon)->Build(furniture->Model, {});
}

void PlacementWarehouseItemUI::Refresh() {
    _owned = PlacementFurnitureStorage::GetOwnedCount(info()->Id);
    _available = PlacementFurnitureStorage::GetAvailableCount(info()->Id);
    Get<Graphic>()->SetColor(_available > 0 ? _activeColor : _inactiveColor);
    _adIcon->SetActive(_available <= 0);
    if (_available > 0)
        _count->SetText(Format("×{}", _available));
    else
        _count->SetText(LocalizationManager::Text(_owned > 0 ? "FurnitureAllPlaced" : "FurnitureForAd"));
}

bool PlacementWarehouseItemUI::ComesBefore(const PlacementWarehouseItemUI& other) const {
    return std::tie(other._available, other._owned, info()->DisplayName) <
           std::tie(_available, _owned, other.info()->DisplayName);
}
