#pragma once
#include "engine/math/Vector.h"

class InputDevice;
class Player;

// Plays this peer's player with a gamepad, as somebody who knows the game but has no quick hands.
class PadPlayer {
public:
    PadPlayer();
    ~PadPlayer();
    PadPlayer(const PadPlayer&) = delete;

    static Player& Self();
    static bool IsLoading(); // the gun in the hands is empty

    // Looks past the place, by up to `error` degrees sideways and upwards.
    void LookAt(Vec3 place, Vec2 error) const;
    // Call this in each frame. The player walks towards `way`, which is a direction in the world, and loads an empty gun
    // before the next shot.
    void Play(Vec3 way, bool shoots) const;

private:
    InputDevice* _gamepad;
};
