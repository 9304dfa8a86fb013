#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Changes a camera's field of view, in degrees.
class TweenFOV : public TweenBetween<float> {
    COMPONENT(TweenFOV, TweenBetween<float>)
public:
    TweenFOV() : TweenBetween(45) {}
    float value() const override;
    void SetValue(float value) override;
};

} // namespace GameFramework
