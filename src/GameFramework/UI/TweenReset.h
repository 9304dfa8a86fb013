#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {
class UITweener;

// Lets tweeners begin anew whenever its object appears.
class TweenReset : public Component {
    COMPONENT(TweenReset, Component)
protected:
    void OnEnable() override;

private:
    std::vector<Ref<UITweener>> t; // none: all that are here and below
};

} // namespace GameFramework
