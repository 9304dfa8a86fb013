#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// How opaque a graphic is, or all below a group.
class TweenAlpha : public TweenBetween<float> {
    COMPONENT(TweenAlpha, TweenBetween<float>)
public:
    TweenAlpha() : TweenBetween(1) {}
    float value() const override;
    void SetValue(float value) override;
};

} // namespace GameFramework
