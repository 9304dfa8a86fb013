#pragma once
#include "GameFramework/UI/UIBase.h"

class InventoryMeshIcon;
class Label;

// Shows a piece of furniture that the player has won. Opened with the PlacementFurnitureRewardResult.
class PlacementFurnitureRewardPopup : public GameFramework::UIBase {
    COMPONENT(PlacementFurnitureRewardPopup, UIBase)
public:
    void Open(const Datas& datas) override;

protected:
    void OnCreate() override;

private:
    Ref<Object> _furnitureIcon;
    Ref<Label> _furnitureName, _amountText;
    Ref<Button> _takeButton;
    Ref<InventoryMeshIcon> _picture;
};
