#pragma once
#include "engine/core/Ref.h"
#include "engine/net/Half.h"

class Player;

// The host's answers to requests about the boat. A refused request changes nothing.
class BoatCommands {
public:
    // The player takes the wheel; without a player, the driver leaves it.
    static void SetDriver(Ref<Player> driver);

    // ---- Sent by the driver
    static void SendBoatInput(Half steer, Half throttle);
    static void SetBoatSkin(uint8_t to);
};
