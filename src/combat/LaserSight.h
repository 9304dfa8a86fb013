#pragma once
#include "combat/Attachment.h"

class LineRenderer;

// A laser beam in front of the gun, with a dot where the beam ends.
class LaserSight : public Attachment {
    COMPONENT(LaserSight, Attachment)
public:
    static constexpr int LateOrder = 150; // after the gun has been moved to its final place in the frame

protected:
    void OnLateFrame() override;

private:
    float _laserLength = 5;
    float _dotSize = 0.07f; // metres, at any distance
    Ref<LineRenderer> _line;
    Ref<Object> _dot;
};
