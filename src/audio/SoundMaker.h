#pragma once
#include "engine/math/Vector.h"

// Somebody whose sounds the others hear from where he is.
class SoundMaker {
public:
    // Zero for this device's player: one's own sounds have no place.
    virtual Vec3 SoundPlace() const = 0;

protected:
    ~SoundMaker() = default;
};
