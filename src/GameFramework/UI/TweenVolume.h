#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Changes the volume of a sound source. The source is off while it is silent, and plays as soon as it can be heard.
class TweenVolume : public TweenBetween<float> {
    COMPONENT(TweenVolume, TweenBetween<float>)
public:
    TweenVolume() : TweenBetween(1) {}
    float value() const override;
    void SetValue(float value) override;
};

} // namespace GameFramework
