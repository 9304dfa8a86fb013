#pragma once
#include "engine/math/Vector.h"

// A person whose sounds are heard from that person's place by other players.
class Audible {
public:
    // Returns zero for the local player, whose sounds have no place.
    virtual Vec3 SoundPlace() const = 0;

protected:
    ~Audible() = default;
};
