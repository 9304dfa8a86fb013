#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// How opaque a model, a graphic or all below a group is. A model's material has to let something shine through.
class TweenAlpha : public TweenBetween<float> {
    COMPONENT(TweenAlpha, TweenBetween<float>)
public:
    TweenAlpha() : TweenBetween(1) {}
    float value() const override;
    void SetValue(float value) override;
};

} // namespace GameFramework
