#pragma once
#include "modes/cottage/PlacementHighlight.h"

class PlacementSystem;
struct PlacementDefinition;

// A closed box with a piece of furniture. The box is never saved: until it is opened, the piece counts as being in the
// warehouse.
class PlacementBox : public PlacementHighlight {
    COMPONENT(PlacementBox, PlacementHighlight)
public:
    const PlacementDefinition* Content = nullptr;

    // The box shrinks and disappears; then the player places the furniture.
    void Open(PlacementSystem& system);

private:
    Routine OpenSlowly(Ref<PlacementSystem> system);

    float _openDuration = 0.55f;
    bool _opening = false;
};
