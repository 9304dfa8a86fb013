#pragma once
#include "engine/math/Vector.h"

// A person whose sounds other players hear from that person's place.
class SoundMaker {
public:
    // Zero for this device's player: the player's own sounds have no place.
    virtual Vec3 SoundPlace() const = 0;

protected:
    ~SoundMaker() = default;
};
