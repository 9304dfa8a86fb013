#include "economy/BoatRadarPurchasable.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/Server.h"
#include "player/Player.h"

FIELDS(BoatRadarPurchasable, _radarNameLocalized, _customCost)

Purchasable::Offer BoatRadarPurchasable::GetOffer(const Player&) const {
    const Boat* boat = *BoatManager::Boat;
    if (!boat) return {.obstacle = &LocalizationManager::Text("NoBoat")};
    if (boat->BoatRadarUnlocked()) return {.obstacle = &LocalizationManager::AlreadyBoughtLocalized()};
    return {_customCost};
}

void BoatRadarPurchasable::Order(Player& player) const {
    Server::Instance->BuyBoatRadar(&player, _customCost);
}
