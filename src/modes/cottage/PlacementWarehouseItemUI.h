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
    // Which comes first: what can be placed, then what the player has.
    bool ComesBefore(const PlacementWarehouseItemUI& other) const;

    Button& GetButton() const;

private:
    Ref<Object> _icon, _adIcon; // the second where an ad gives one more
    Ref<Label> _name, _count;
    Color _activeColor, _inactiveColor;

    const PlacementDefinition* _furniture = nullptr;
    int _owned = 0, _available = 0;
};
