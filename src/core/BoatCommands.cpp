#include "core/BoatCommands.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "player/Player.h"

void BoatCommands::SetDriver(Ref<Player> driver) {
    if (BoatManager::Boat) BoatManager::Boat->TrySetDriver(driver);
}

void BoatCommands::SendBoatInput(Half steer, Half throttle) {
    BoatManager::Boat->ServerSetInput(steer, throttle);
}

void BoatCommands::SetBoatSkin(uint8_t to) { BoatManager::Boat->ServerSetSkin(to); }
