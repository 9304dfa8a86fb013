#pragma once
#include "GameFramework/UI/TweenVector.h"

namespace GameFramework {

// Moves a part of the screen; the position is relative to its anchor.
class TweenAnchorPosition : public TweenVector {
    COMPONENT(TweenAnchorPosition, TweenVector)
public:
    Vec3 value() const override;
    void SetValue(Vec3 value) override;
};

} // namespace GameFramework
