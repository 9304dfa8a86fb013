#pragma once
#include "engine/math/Math.h"

// A thing held by damped springs in all its six ways to move and turn: a tool in the hand, its recoil, a shaken view.
// Push it by changing its velocity, or its place at once. The motion is the same at any frame rate, and no spring is
// too stiff.
struct Spring6 {
    // Accelerations per metre off and per metre a second, or per radian.
    struct Drive {
        float spring = 0, damper = 0;
    };
    Drive move{200, 20}, turn{200, 20};

    Vec3 position, velocity;
    Quat rotation;
    Vec3 angularVelocity; // radians a second around the axis that it points along

    Vec3 targetPosition;
    Quat targetRotation;

    void Advance(float seconds);
    void Rest(); // where it belongs, at once
};
