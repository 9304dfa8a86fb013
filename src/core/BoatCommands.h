#pragma once
#include "engine/core/Ref.h"
#include "engine/net/Half.h"

class Player;

// The host's answers to what clients ask of the boat. Refused requests change nothing.
class BoatCommands {
public:
    // Oneself to the wheel, or with none away from it.
    static void SetDriver(Ref<Player> driver);

    // ---- From the driver
    static void SendBoatInput(Half steer, Half throttle);
    static void SetBoatSkin(uint8_t to);
};
