#include "modes/cottage/PlacementUI.h"
#include "GameFramework/UI/CommonOptionItemLite.h"
#include "GameFramework/UI/CommonOptionsLite.h"
#include "GameFramework/UI/UIUtils.h"
#include "engine/core/Format.h"
#include "engine/input/DesktopTouch.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Template.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "frontend/touch/MobileActionButton.h"
#include "modes/cottage/PlacementBox.h"
#include "modes/cottage/PlacementFurnitureStorage.h"
#include "modes/cottage/PlacementSceneEntry.h"
#include "modes/cottage/PlacementScenePlayerController.h"
#include "modes/cottage/PlacementSystem.h"
#include "modes/cottage/PlacementWarehouseItemUI.h"
#include "platform/AdRewardAds.h"
#include "platform/AdsManager.h"
#include "texts/LocalizationManager.h"

FIELDS(PlacementUI, _system, _player, _windows, _aim, _tools, _hintText, _gridText, _useButton,
       _mainActButton, _recycleButton, _mainActLabel, _jumpButton, _menuButtons, _warehousePanel,
       _warehouseContent, _rowTemplate, _types)
METHODS(PlacementUI, OpenWarehouse, CloseWarehouse, OnBackButtonClicked)

using GameFramework::CommonOptionsLite;
using GameFramework::UIUtils;

static constexpr Color Refused{1, 0.45f, 0.35f, 1};
static constexpr int AllTypes = -1; // any other value is a FurnitureType

void PlacementUI::OnCreate() {
    _jumpButton->JumpPressedOverride = [this] { _player->Jump(); };
    PlacementFurnitureStorage::Changed->Add(this, [this] { RebuildWarehouse(); });
    _types->onSelected.Add(this, [this](int) { RebuildWarehouse(); });
}

bool PlacementUI::IsModalOpen() const {
    return std::any_of(_windows.begin(), _windows.end(),
                       [](const auto& window) { return window->IsSwitchedOn(); });
}

void PlacementUI::OnBackButtonClicked() { PlacementSceneEntry::ReturnToMenu(); }

// Escape closes the window in front; without one, it cancels the placement, frees the mouse or leaves the cottage,
// whichever is possible first.
void PlacementUI::OnFrame() {
    if (!RawInput::WentDown("escape") || AdRewardAds::Close()) return;
    for (const Ref<Object>& window : _windows)
        if (window->IsSwitchedOn()) return window->SetActive(false);
    if (_system->IsPlacing()) return _system->CancelPlacement();
    if (DesktopTouch::IsHoldingMouse()) return DesktopTouch::LetGo();
    OnBackButtonClicked();
}

// ---- Tools

void PlacementUI::OnLateFrame() {
    Shown now{_system->IsPlacing(), _system->SnapToGrid(), _system->PlacementDistance(),
              _system->InvalidReason()};
    if (now != _shown) {
        _shown = now;
        RefreshTools();
    }
    RefreshReach();
    bool canOpen = !_shown.isPlacing && !IsModalOpen();
    for (const Ref<Object>& button : _menuButtons)
        if (canOpen != button->IsSwitchedOn()) button->SetActive(canOpen);
}

void PlacementUI::RefreshTools() {
    _tools->SetActive(_shown.isPlacing);
    _aim->SetActive(!_shown.isPlacing);
    if (!_shown.isPlacing) return;
    bool isValid = _shown.problem.empty();
    _useButton->SetInteractable(isValid);
    _gridText->SetText(LocalizationManager::Text(_shown.isGrid ? "GridOn" : "GridOff"));
    const std::string& state = LocalizationManager::Text(isValid ? "PlacementHint" : _shown.problem);
    _hintText->SetText(
        Format("{}  ·  {:F1}米\n{}", _system->Furniture().DisplayName, _shown.distance, state));
    _hintText->SetColor(isValid ? Color::White : Refused);
}

void PlacementUI::RefreshReach() {
    const PlacementHighlight* thing = _player->Focused();
    if (thing == _reachable) return;
    _reachable = thing;
    bool isBox = dynamic_cast<const PlacementBox*>(thing);
    _mainActButton->object.SetActive(thing);
    _recycleButton->object.SetActive(thing && !isBox);
    if (thing) _mainActLabel->SetText(LocalizationManager::Text(isBox ? "OpenBox" : "MoveFurniture"));
}

// ---- Warehouse

void PlacementUI::OpenWarehouse() {
    if (_system->IsPlacing()) return;
    _warehousePanel->SetActive(true);
    if (_rows.empty()) MakeRows();
    RebuildWarehouse();
    _warehousePanel->GetInChildren<ScrollView>()->ShowTop();
}

void PlacementUI::CloseWarehouse() { _warehousePanel->SetActive(false); }

void PlacementUI::MakeRows() {
    std::vector<const PlacementDefinition*> furniture;
    for (const PlacementDefinition& piece : PlacementCatalog::Get().Items()) furniture.push_back(&piece);
    UIUtils::LoadItems(_rowTemplate, *_warehouseContent, _rows, furniture,
                       [this](auto& row) { OnFurnitureClicked(*row.info()); });
    std::vector<CommonOptionsLite::Option> types{{AllTypes, LocalizationManager::Text("FurnitureAll")}};
    using enum FurnitureType;
    for (FurnitureType type : {Bed, Sofa, Cabinet, Appliance, Other}) {
        int id = static_cast<int>(type);
        types.push_back(
            {id, LocalizationManager::Text(Format("Furniture{}", EnumName(id, EnumNames(type))))});
    }
    _types->SetOptions(types, AllTypes);
}

void PlacementUI::RebuildWarehouse() {
    if (!_warehousePanel->IsSwitchedOn()) return;
    for (const auto& row : _rows) row->Refresh();
    std::stable_sort(_rows.begin(), _rows.end(),
                     [](const auto& a, const auto& b) { return a->ComesBefore(*b); });
    int type = _types->current()->id();
    for (size_t i = 0; i < _rows.size(); i++) {
        _rows[i]->object.SetSiblingIndex(static_cast<int>(i));
        _rows[i]->object.SetActive(type == AllTypes || type == static_cast<int>(_rows[i]->info()->Type));
    }
}

// If no piece of that kind is left, the player can get one more by watching an ad.
void PlacementUI::OnFurnitureClicked(const PlacementDefinition& furniture) {
    if (_system->BeginWarehousePlacement(furniture)) return CloseWarehouse();
    AdsManager::ShowAds([&furniture] { PlacementFurnitureStorage::AddFurniture(furniture.Id, 1); },
                        "warehouse_furniture_ad");
}
