#pragma once
#include "engine/math/Vector.h"

class Body;
class Collider;
class Object;

// Two surfaces that touch, as told to the components on one side. Holds for the length of the call.
struct Contact {
    Collider& own;
    Collider& other;
    Body* otherBody;     // if any
    Object& otherObject; // of that body, else of the collider
    Vec3 point;
    Vec3 normal; // away from the other surface
    // Of this side against the other, just before: the impact's speed is -Dot(velocity, normal).
    Vec3 velocity;
    float impulse; // with which the step has pushed them apart
};
