#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"
#include <array>

class Object;

// Bends the fingers of a hand: the bones that are children of the hand's bone, in any model.
class Fingers {
public:
    void Find(const Object& hand);
    // How far the index finger, the other fingers and the thumb are bent: 0 is straight, 1 a fist.
    void Bend(Vec3 amounts);

private:
    static constexpr int Joints = 3;
    std::array<std::array<Ref<Object>, Joints>, 5> _joints;
    float _side = 1; // -1 for a left hand, which bends the other way
    std::array<Quat, 5> _rest;
};
