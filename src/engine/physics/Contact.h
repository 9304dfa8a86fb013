#pragma once
#include "engine/math/Vector.h"

class Body;
class Collider;
class Object;

// Two surfaces that touch, as the components on one side see them. Only valid during the hook.
struct Contact {
    Collider& other;
    Body* otherBody;     // if any
    Object& otherObject; // the object of `otherBody`, or of `other` if that has no body
    Vec3 point;
    Vec3 normal; // away from the other surface
    // This side's velocity relative to the other one, just before they touched. The impact's speed is -Dot(velocity,
    // normal).
    Vec3 velocity;
};
