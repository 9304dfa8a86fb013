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

// The cottage's screen: tools for the piece that is being placed, buttons for the box or piece in view, and the
// warehouse.
class PlacementUI : public Component {
    COMPONENT(PlacementUI, Component)
public:
    static constexpr int LateOrder = 20; // after everything that the screen shows has changed

    // A window covers the view, so the player can't walk.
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

    Ref<Object> _aim;   // the point in the middle of the view
    Ref<Object> _tools; // shown while a piece is being placed
    Ref<Label> _hintText, _gridText;
    Ref<Button> _useButton;
    Ref<Button> _mainActButton, _recycleButton; // shown for the box or piece in view
    Ref<Label> _mainActLabel;
    Ref<MobileActionButton> _jumpButton;

    std::vector<Ref<Object>> _menuButtons; // shown while nothing else is
    Ref<Object> _warehousePanel, _warehouseContent;
    Template* _rowTemplate = nullptr;
    Ref<GameFramework::CommonOptionsLite> _types;
    std::vector<Ref<PlacementWarehouseItemUI>> _rows;

    // What the tools show at the moment.
    struct Shown {
        bool isPlacing = false, isGrid = false;
        float distance = 0;
        std::string_view problem;
        bool operator==(const Shown&) const = default;
    } _shown;
    // What the buttons were made for; may be gone, so only compare it.
    const PlacementHighlight* _reachable = nullptr;
};
