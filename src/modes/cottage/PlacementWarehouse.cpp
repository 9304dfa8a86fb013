#include "modes/cottage/PlacementWarehouse.h"
#include "GameFramework/UI/CommonOptionItemLite.h"
#include "GameFramework/UI/CommonOptionsLite.h"
#include "GameFramework/UI/UIManager.h"
#include "GameFramework/UI/UIUtils.h"
#include "engine/core/Format.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "modes/cottage/PlacementCatalog.h"
#include "modes/cottage/PlacementFurnitureStorage.h"
#include "modes/cottage/PlacementSystem.h"
#include "modes/cottage/PlacementWarehouseItemUI.h"
#include "platform/AdsManager.h"
#include "texts/LocalizationManager.h"

FIELDS(PlacementWarehouse, _closeButton, _list, _rowTemplate, _types)

using GameFramework::CommonOptionsLite;
using GameFramework::UIManager;
using GameFramework::UIUtils;

static constexpr int AllTypes = -1; // any other value is a FurnitureType

void PlacementWarehouse::OnCreate() {
    SetCloseBtn(*_closeButton);
    MakeRows();
    PlacementFurnitureStorage::Changed->Add(this, &PlacementWarehouse::Refresh);
    _types->onSelected.Add(this, [this](int) { Refresh(); });
}

void PlacementWarehouse::MakeRows() {
    std::vector<const PlacementDefinition*> furniture;
    for (const PlacementDefinition& piece : PlacementCatalog::Get().Items()) furniture.push_back(&piece);
    UIUtils::LoadItems(_rowTemplate, _list->Content()->object, _rows, furniture,
                       [this](auto& row) { OnFurnitureClicked(*row.info()); });
    std::vector<CommonOptionsLite::Option> types{{AllTypes, LocalizationManager::Text("FurnitureAll")}};
    using enum FurnitureType;
    for (FurnitureType type : {Bed, Sofa, Cabinet, Appliance, Other})
        types.push_back({static_cast<int>(type), LocalizationManager::Text("Furniture" + EnumName(type))});
    _types->SetOptions(types, AllTypes);
}

void PlacementWarehouse::Open(const Datas& datas) {
    UIBase::Open(datas);
    _system = std::any_cast<Ref<PlacementSystem>>(datas.at(0));
    Refresh();
}

void PlacementWarehouse::Refresh() {
    if (!IsOpen()) return;
    for (const auto& row : _rows) row->Refresh();
    std::stable_sort(_rows.begin(), _rows.end(),
                     [](const auto& a, const auto& b) { return a->ComesBefore(*b); });
    int type = _types->current()->id();
    for (size_t i = 0; i < _rows.size(); i++) {
        _rows[i]->object.SetSiblingIndex(static_cast<int>(i));
        _rows[i]->object.SetActive(type == AllTypes || type == static_cast<int>(_rows[i]->info()->Type));
    }
    _list->ShowTop(); // a piece that the player has just won is there
}

// If no piece of that kind is left, the player can get one more by watching an ad.
void PlacementWarehouse::OnFurnitureClicked(const PlacementDefinition& furniture) {
    if (_system && _system->BeginWarehousePlacement(furniture)) return UIManager::Close(this);
    AdsManager::ShowAds([&furniture] { PlacementFurnitureStorage::AddFurniture(furniture.Id, 1); },
                        "warehouse_furniture_ad");
}
