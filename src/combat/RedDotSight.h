#pragma once
#include "combat/Attachment.h"

// A dot in the glass that lies on what the gun points at, wherever the eye is.
class RedDotSight : public Sight {
    COMPONENT(RedDotSight, Sight)
public:
    static constexpr int LateOrder = 150; // when view and gun are where they will be seen

protected:
    void OnLateFrame() override;

private:
    float _zeroDistance = 5; // metres ahead, where the dot is exact
    float _glassRadius = 0.018f;
    Ref<Object> _glass, _redDot; // the dot moves in the plane of the glass
};
