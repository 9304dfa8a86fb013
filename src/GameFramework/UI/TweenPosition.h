#pragma once
#include "GameFramework/UI/TweenVector.h"

namespace GameFramework {

// Of the object, relative to its parent or in the world.
class TweenPosition : public TweenVector {
    COMPONENT(TweenPosition, TweenVector)
public:
    bool worldSpace = false;

    Vec3 value() const override;
    void SetValue(Vec3 value) override;
};

} // namespace GameFramework
