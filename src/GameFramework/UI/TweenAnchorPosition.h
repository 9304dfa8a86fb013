#pragma once
#include "GameFramework/UI/TweenVector.h"

namespace GameFramework {

// Where a part of the screen is, from its anchor.
class TweenAnchorPosition : public TweenVector {
    COMPONENT(TweenAnchorPosition, TweenVector)
public:
    Vec3 value() const override;
    void SetValue(Vec3 value) override;
};

} // namespace GameFramework
