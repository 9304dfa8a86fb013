#pragma once
#include "engine/scene/Component.h"
#include "modes/cottage/PlacementCatalog.h"

namespace GameFramework {
class CommonOptionsLite;
}
class Button;
class Label;
class MobileActionButton;
class PlacementHighlight;
class PlacementScenePlayerController;
class PlacementSystem;
class PlacementWarehouseItemUI;

// What is seen of the cottage's rules: the tools for a piece on its way, what can be done with the thing within reach,
// and the warehouse.
class PlacementUI : public Component {
    COMPONENT(PlacementUI, Component)
public:
    static constexpr int LateOrder = 20; // after all that it tells of

    // A window lies over the view: nobody walks meanwhile.
    bool IsModalOpen() const;

    void OpenWarehouse();
    void CloseWarehouse();
    void OnBackButtonClicked();

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void MakeRows();
    void RebuildWarehouse();
    void OnFurnitureClicked(const PlacementDefinition& furniture);
    void RefreshTools();
    void RefreshReach();

    Ref<PlacementSystem> _system;
    Ref<PlacementScenePlayerController> _player;
    std::vector<Ref<Object>> _windows;

    Ref<Object> _aim;   // the point that is looked at
    Ref<Object> _tools; // for a piece on its way
    Ref<Label> _hintText, _gridText;
    Ref<Button> _useButton;
    Ref<Button> _mainActButton, _recycleButton; // for what is within reach
    Ref<Label> _mainActLabel;
    Ref<MobileActionButton> _jumpButton;

    std::vector<Ref<Object>> _menuButtons; // for when nothing else is on
    Ref<Object> _warehousePanel, _warehouseContent;
    Template* _rowTemplate = nullptr;
    Ref<GameFramework::CommonOptionsLite> _types;
    std::vector<Ref<PlacementWarehouseItemUI>> _rows;

    // What the tools show now.
    struct Shown {
        bool isPlacing = false, isGrid = false;
        float distance = 0;
        std::string_view problem;
        bool operator==(const Shown&) const = default;
    } _shown;
    const PlacementHighlight* _reachable = nullptr; // that the buttons are for; only compared
};
