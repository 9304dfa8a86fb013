#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {
class UITweener;

// Starts tweeners from the beginning whenever its object appears.
class TweenReset : public Component {
    COMPONENT(TweenReset, Component)
protected:
    void OnEnable() override;

private:
    std::vector<Ref<UITweener>> t; // empty: all tweeners of this object and below
};

} // namespace GameFramework
