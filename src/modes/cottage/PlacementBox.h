#pragma once
#include "modes/cottage/PlacementHighlight.h"

class PlacementSystem;
struct PlacementDefinition;

// A closed box with a piece of furniture in it. It is never saved: until it is opened, the piece is in the warehouse.
class PlacementBox : public PlacementHighlight {
    COMPONENT(PlacementBox, PlacementHighlight)
public:
    const PlacementDefinition* Content = nullptr;

    // It shrinks away, and what was in it waits for its place.
    void Open(PlacementSystem& system);

private:
    Routine OpenSlowly(Ref<PlacementSystem> system);

    float _openDuration = 0.55f;
    bool _opening = false;
};
