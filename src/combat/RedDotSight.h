#pragma once
#include "combat/Attachment.h"

// A sight with a dot in its glass. The dot lies on the gun's target, wherever the eye is.
class RedDotSight : public Sight {
    COMPONENT(RedDotSight, Sight)
public:
    // Runs after the view and the gun have reached their final place in the frame.
    static constexpr int LateOrder = 150;

protected:
    void OnLateFrame() override;

private:
    float _zeroDistance = 5; // metres in front of the gun, where the dot is exact
    float _glassRadius = 0.018f;
    Ref<Object> _glass, _redDot; // the dot moves in the plane of the glass
};
