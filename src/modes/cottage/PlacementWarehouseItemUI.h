#pragma once
#include "engine/scene/Component.h"

class Button;
class Label;
struct PlacementDefinition;

// A kind of furniture in the warehouse, and how many there are.
class PlacementWarehouseItemUI : public Component {
    COMPONENT(PlacementWarehouseItemUI, Component)
public:
    void Bind(const PlacementDefinition& furniture);
    const PlacementDefinition& Furniture() const { return *_furniture; }
    void Refresh();
    // The order in the list: kinds that can be placed come first, then other kinds that the player has.
    bool ComesBefore(const PlacementWarehouseItemUI& other) const;

    Button& GetButton() const;

private:
    Ref<Object> _icon, _adIcon; // _adIcon: shown if the player can get one by watching an ad
    Ref<Label> _name, _count;
    Color _activeColor, _inactiveColor;

    const PlacementDefinition* _furniture = nullptr;
    int _owned = 0, _available = 0;
};
