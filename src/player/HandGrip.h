#pragma once
#include "engine/scene/Component.h"

// Marks where a hand holds an item. The wrist is at this object, the fingers point along its x axis, the palm faces
// down. The hand follows the object, and lets go while the object is inactive. An item without grips is held as
// ShapeGrip says.
class HandGrip : public Component {
    COMPONENT(HandGrip, Component)
public:
    bool IsRight() const { return _right; }
    Vec3 FingerBends() const { return _fingerBends; }

private:
    bool _right = true;
    Vec3 _fingerBends{0.8f, 0.85f, 0.6f}; // as in Fingers::Bend
};
