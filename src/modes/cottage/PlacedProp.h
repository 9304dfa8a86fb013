#pragma once
#include "modes/cottage/PlacementHighlight.h"

struct PlacementDefinition;

// A piece of furniture that stands in the cottage, or is being placed.
class PlacedProp : public PlacementHighlight {
    COMPONENT(PlacedProp, PlacementHighlight)
public:
    // Without an id, the piece gets a new one.
    static PlacedProp* Create(const PlacementDefinition& furniture, std::string persistentInstanceId,
                              Vec3 position, Quat rotation, Object* parent);

    const PlacementDefinition& Furniture() const { return *_furniture; }
    bool IsRug() const; // others may stand on it
    const std::string& PersistentInstanceId() const { return _persistentInstanceId; }

private:
    const PlacementDefinition* _furniture = nullptr;
    std::string _persistentInstanceId;
};
