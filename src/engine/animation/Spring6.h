#pragma once
#include "engine/math/Math.h"

// An object held by damped springs in all six directions of moving and turning: a tool in the hand, its recoil, a
// shaken view. To push it, change its velocity or its position. The motion is the same at any frame rate, and stays
// stable however stiff the springs are.
struct Spring6 {
    // `spring` is the acceleration for each metre (or radian) from the target, `damper` the one against each metre (or
    // radian) a second.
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
    void Rest(); // moves the spring to its target at once
};
