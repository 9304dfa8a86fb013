#include "economy/MotorPurchasable.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/Server.h"
#include "player/Player.h"

FIELDS(MotorPurchasable, _motorNameLocalized, _motorIndex, _customCost)

Purchasable::Offer MotorPurchasable::GetOffer(const Player&) const {
    const Boat* boat = *BoatManager::Boat;
    if (!boat) return {.obstacle = &LocalizationManager::Text("NoBoat")};
    if (boat->MotorIndex() >= _motorIndex)
        return {.obstacle = &LocalizationManager::AlreadyBoughtLocalized()};
    return {_customCost};
}

void MotorPurchasable::Order(Player& player) const {
    Server::Instance->BuyBoatMotor(&player, _motorIndex, _customCost);
}
