#include "economy/BoatRadarPurchasable.h"
#include "boat/Boat.h"
#include "core/Server.h"
#include "player/Player.h"

FIELDS(BoatRadarPurchasable)

bool BoatRadarPurchasable::IsFitted(const Boat& boat) const { return boat.BoatRadarUnlocked(); }

void BoatRadarPurchasable::Order(Player& player) const {
    Server::Instance->BuyBoatRadar(&player, _customCost);
}
