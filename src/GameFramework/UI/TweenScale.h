/*
 * Declares a vector tweener for the local scale, with both ends at one until they are set.
 */
#pragma once
#include "GameFramework/UI/TweenVector.h"

namespace GameFramework {

// Changes the object's size.
class TweenScale : public TweenVector {
    COMPONENT(TweenScale, TweenVector)
public:
    TweenScale() : TweenVector(Vec3::One) {}
    Vec3 value() const override;
    void SetValue(Vec3 value) override;
};

} // namespace GameFramework
