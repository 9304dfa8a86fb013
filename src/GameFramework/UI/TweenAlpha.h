#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Changes the opacity of a model, a graphic, or a group with all below it. A model's material must allow transparency.
class TweenAlpha : public TweenBetween<float> {
    COMPONENT(TweenAlpha, TweenBetween<float>)
public:
    TweenAlpha() : TweenBetween(1) {}
    float value() const override;
    void SetValue(float value) override;
};

} // namespace GameFramework
