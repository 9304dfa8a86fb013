#pragma once
#include "combat/Attachment.h"

class LineRenderer;

// A beam ahead of the gun, with a dot on what it meets.
class LaserSight : public Attachment {
    COMPONENT(LaserSight, Attachment)
public:
    static constexpr int LateOrder = 150; // when the gun is where it will be seen

protected:
    void OnLateFrame() override;

private:
    float _laserLength = 5;
    float _dotSize = 0.07f; // metres, wherever it is
    Ref<LineRenderer> _line;
    Ref<Object> _dot;
};
