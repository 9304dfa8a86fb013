#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"
#include <array>

class Object;

// The fingers of a hand, of whichever model: the bones below that of the hand.
class Fingers {
public:
    void Find(const Object& hand);
    // How far they are bent, 0 being straight and 1 a fist: index finger, the others, thumb.
    void Bend(Vec3 amounts);

private:
    static constexpr int Joints = 3;
    std::array<std::array<Ref<Object>, Joints>, 4> _joints;
    float _side = 1; // left hands bend the other way
    std::array<Quat, 4> _rest;
};
