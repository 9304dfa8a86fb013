#include "core/BoatCommands.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/PlayerCommands.h"
#include "player/Player.h"

void BoatCommands::SetDriver(Connection sender, Ref<Player> driver) {
    const Ref<Boat>& boat = *BoatManager::Boat;
    if (boat && PlayerCommands::MayActFor(sender, driver ? driver : boat->Driver()))
        boat->TrySetDriver(driver);
}

void BoatCommands::SendBoatInput(Connection sender, Half steer, Half throttle) {
    const Ref<Boat>& boat = *BoatManager::Boat;
    if (boat && PlayerCommands::MayActFor(sender, boat->Driver())) boat->ServerSetInput(steer, throttle);
}

void BoatCommands::SetBoatSkin(Connection sender, uint8_t to) {
    const Ref<Boat>& boat = *BoatManager::Boat;
    if (boat && PlayerCommands::MayActFor(sender, boat->Driver())) boat->ServerSetSkin(to);
}
