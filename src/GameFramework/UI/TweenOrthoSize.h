#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Changes the height that a camera without perspective sees.
class TweenOrthoSize : public TweenBetween<float> {
    COMPONENT(TweenOrthoSize, TweenBetween<float>)
public:
    TweenOrthoSize() : TweenBetween(1) {}
    float value() const override;
    void SetValue(float value) override;
};

} // namespace GameFramework
