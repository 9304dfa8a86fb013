#pragma once
#include "GameFramework/UI/UIBase.h"

namespace GameFramework {
class CommonOptionsLite;
}
class PlacementSystem;
class PlacementWarehouseItemUI;
class ScrollView;
class Template;
struct PlacementDefinition;

// All kinds of furniture, and how many pieces of each the player can place. Opened with the PlacementSystem that places
// them.
class PlacementWarehouse : public GameFramework::UIBase {
    COMPONENT(PlacementWarehouse, UIBase)
public:
    void Open(const Datas& datas) override;

protected:
    void OnCreate() override;

private:
    void MakeRows();
    void Refresh();
    void OnFurnitureClicked(const PlacementDefinition& furniture);

    Ref<Button> _closeButton;
    Ref<ScrollView> _list;
    Template* _rowTemplate = nullptr;
    Ref<GameFramework::CommonOptionsLite> _types;

    Ref<PlacementSystem> _system;
    std::vector<Ref<PlacementWarehouseItemUI>> _rows;
};
