#pragma once
#include "GameFramework/UI/UIItem.h"

class Label;
struct PlacementDefinition;

// A kind of furniture in the warehouse, and how many there are.
class PlacementWarehouseItemUI
    : public GameFramework::UIItem<PlacementWarehouseItemUI, const PlacementDefinition*> {
    COMPONENT(PlacementWarehouseItemUI, UIItem)
public:
    void SetInfo(const PlacementDefinition* const& furniture) override;
    void Refresh();
    // The order in the list: kinds that can be placed come first, then other kinds that the player has.
    bool ComesBefore(const PlacementWarehouseItemUI& other) const;

private:
    Ref<Object> _icon, _adIcon; // _adIcon: shown if the player can get one by watching an ad
    Ref<Label> _name, _count;
    Color _activeColor, _inactiveColor;

    int _owned = 0, _available = 0;
};
