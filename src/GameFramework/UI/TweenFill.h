#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Changes how much of a picture is shown.
class TweenFill : public TweenBetween<float> {
    COMPONENT(TweenFill, TweenBetween<float>)
public:
    TweenFill() : TweenBetween(1) {}
    float value() const override;
    void SetValue(float value) override;
};

} // namespace GameFramework
