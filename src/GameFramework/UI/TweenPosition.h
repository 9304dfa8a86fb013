#pragma once
#include "GameFramework/UI/TweenVector.h"

namespace GameFramework {

// Moves the object, relative to its parent or in the world.
class TweenPosition : public TweenVector {
    COMPONENT(TweenPosition, TweenVector)
public:
    bool worldSpace = false;

    Vec3 value() const override;
    void SetValue(Vec3 value) override;

    // To a place in the world. Not used yet.
    static TweenPosition* BeginInWorld(Object& object, float duration, Vec3 to);
};

} // namespace GameFramework
