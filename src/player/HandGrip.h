#pragma once
#include "engine/scene/Component.h"

// Marks where a hand holds something, by the pose of its object: the wrist there, the fingers along x, the palm down. The
// hand is there while the object is active, and goes along wherever it is moved. Things without any are held as their
// shape suggests.
class HandGrip : public Component {
    COMPONENT(HandGrip, Component)
public:
    bool IsRight() const { return _right; }
    Vec3 FingerBends() const { return _fingerBends; }

private:
    bool _right = true;
    Vec3 _fingerBends{0.8f, 0.85f, 0.6f}; // as in Fingers
};
