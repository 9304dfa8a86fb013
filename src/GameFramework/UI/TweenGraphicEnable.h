#pragma once
#include "GameFramework/UI/UITweener.h"

namespace GameFramework {

// Shows or hides a graphic half way.
class TweenGraphicEnable : public UITweener {
    COMPONENT(TweenGraphicEnable, UITweener)
public:
    bool from = true; // shown at the beginning

    void SetEnd(bool shown) { from = !shown; }
    void SetEndToCurrentValue() override;

protected:
    void OnUpdate(float factor, bool isFinished) override;
};

} // namespace GameFramework
