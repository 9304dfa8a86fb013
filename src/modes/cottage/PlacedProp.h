#pragma once
#include "modes/cottage/PlacementHighlight.h"

struct PlacementDefinition;

// A piece of furniture that stands in the cottage, or is about to.
class PlacedProp : public PlacementHighlight {
    COMPONENT(PlacedProp, PlacementHighlight)
public:
    // A piece without an id gets one of its own.
    static PlacedProp* Create(const PlacementDefinition& furniture, std::string persistentInstanceId,
                              Vec3 position, Quat rotation, Object* parent);

    const PlacementDefinition& Furniture() const { return *_furniture; }
    const std::string& PersistentInstanceId() const { return _persistentInstanceId; }

private:
    const PlacementDefinition* _furniture = nullptr;
    std::string _persistentInstanceId;
};
