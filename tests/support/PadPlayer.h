#pragma once
#include "engine/math/Vector.h"

class InputDevice;
class Player;

// Plays with a gamepad, like somebody who knows the game but isn't quick.
class PadPlayer {
public:
    PadPlayer();
    ~PadPlayer();
    PadPlayer(const PadPlayer&) = delete;

    static Player& Self();
    static bool IsLoading(); // the gun in the hand is empty

    // Looks at the place, but misses it by up to `error` degrees sideways and upwards.
    void LookAt(Vec3 place, Vec2 error) const;
    // Call this in each frame. The player walks in the direction `way` of the world. An empty gun loads itself.
    void Play(Vec3 way, bool shoots) const;

private:
    InputDevice* _gamepad;
};
