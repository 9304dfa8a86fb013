#pragma once
#include "engine/scene/Component.h"
#include "modes/cottage/PlacementFurnitureRewardService.h"
#include <deque>

class InventoryMeshIcon;
class Label;

// Shows, in the cottage, the furniture that the player has won, one piece after the other.
class PlacementFurnitureRewardPopup : public Component {
    COMPONENT(PlacementFurnitureRewardPopup, Component)
public:
    void Close() { _window->SetActive(false); }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<Object> _window, _furnitureIcon;
    Ref<Label> _furnitureName, _amountText;
    Ref<InventoryMeshIcon> _picture;
    std::deque<PlacementFurnitureRewardResult> _queue;
};
