#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// A tweener of a vector that can leave single axes unchanged.
class TweenVector : public TweenBetween<Vec3> {
    COMPONENT(TweenVector, TweenBetween<Vec3>)
public:
    bool ignoreX = false, ignoreY = false, ignoreZ = false;

    using TweenBetween::TweenBetween;

protected:
    void OnUpdate(float factor, bool isFinished) override;
};

} // namespace GameFramework
