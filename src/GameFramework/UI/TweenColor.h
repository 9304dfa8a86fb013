#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Changes the color of a model, a graphic or a light. A light is switched off while its color is black.
class TweenColor : public TweenBetween<Color> {
    COMPONENT(TweenColor, TweenBetween<Color>)
public:
    TweenColor() : TweenBetween(Color::White) {}
    Color value() const override;
    void SetValue(Color value) override;
};

} // namespace GameFramework
