#pragma once
#include "engine/math/Pose.h"
#include <optional>

class Item;

// How a hand holds an item without HandGrips. Both hands take wide items at their sides, the right hand closes around
// upright ones, and small things lie in it.
struct ShapeGrip {
    Pose wrist; // relative to the item
    Vec3 fingerBends;

    // Nothing if that hand isn't needed.
    static std::optional<ShapeGrip> Of(const Item& item, bool right);
};
