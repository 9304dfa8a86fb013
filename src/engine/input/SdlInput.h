#pragma once
// For the sources of this folder only.

#include "engine/input/Key.h"
#include "engine/math/Vector.h"
#include <string>

// The only reader of SDL's events. Without a window all of this does nothing.
class SdlInput {
public:
    // Feeds RawInput and raises WindowEvents.
    static void Read();
    // A held mouse is hidden, and no edge of the screen stops its movement.
    static void HoldMouse(bool held);
    static void ReadText(bool active);
    static void PlaceText(Vec2 corner, Vec2 size);
    // The label of the key in the player's keyboard layout; empty when that isn't known.
    static std::string KeyLabel(Key key);
};
