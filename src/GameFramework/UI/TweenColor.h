#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Of a model, a graphic or a light, which goes out when it gets dark.
class TweenColor : public TweenBetween<Color> {
    COMPONENT(TweenColor, TweenBetween<Color>)
public:
    TweenColor() : TweenBetween(Color::White) {}
    Color value() const override;
    void SetValue(Color value) override;
};

} // namespace GameFramework
