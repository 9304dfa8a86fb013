#pragma once
#include "GameFramework/UI/TweenBetween.h"

namespace GameFramework {

// Turns the object, in degrees relative to its parent.
class TweenRotation : public TweenBetween<Vec3> {
    COMPONENT(TweenRotation, TweenBetween<Vec3>)
public:
    bool quaternionLerp = false; // takes the shortest way

    Vec3 value() const override;
    void SetValue(Vec3 value) override;
    using TweenBetween::SetEnd;
    void SetEnd(Quat end) { to = end.ToEuler(); }

protected:
    void OnUpdate(float factor, bool isFinished) override;
};

} // namespace GameFramework
