#include "economy/BoatPartPurchasable.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "texts/LocalizationManager.h"

FIELDS(BoatPartPurchasable, _nameLocalized, _customCost)

Purchasable::Offer BoatPartPurchasable::GetOffer(const Player&) const {
    const Boat* boat = *BoatManager::Boat;
    if (!boat) return {.obstacle = &LocalizationManager::Text("NoBoat")};
    if (IsFitted(*boat)) return {.obstacle = &LocalizationManager::AlreadyBoughtLocalized()};
    return {_customCost};
}
