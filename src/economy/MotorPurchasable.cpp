#include "economy/MotorPurchasable.h"
#include "boat/Boat.h"
#include "core/Server.h"
#include "player/Player.h"

FIELDS(MotorPurchasable, _motorIndex)

bool MotorPurchasable::IsFitted(const Boat& boat) const { return boat.MotorIndex() >= _motorIndex; }

void MotorPurchasable::Order(Player& player) const {
    Server::Instance->BuyBoatMotor(&player, _motorIndex, _customCost);
}
