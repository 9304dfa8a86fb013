#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Of a source of sound, which is off while it is silent, and plays as soon as it can be heard.
class TweenVolume : public TweenBetween<float> {
    COMPONENT(TweenVolume, TweenBetween<float>)
public:
    TweenVolume() : TweenBetween(1) {}
    float value() const override;
    void SetValue(float value) override;
};

} // namespace GameFramework
