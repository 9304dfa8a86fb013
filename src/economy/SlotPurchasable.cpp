#include "economy/SlotPurchasable.h"
#include "core/Server.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"
#include "texts/LocalizationManager.h"

FIELDS(SlotPurchasable, _maxSlot)

Purchasable::Offer SlotPurchasable::GetOffer(const Player& player) const {
    const PlayerInventory& inventory = *player.Inventory();
    if (!inventory.CanUnlockMoreSlots() || inventory.ExtraSlots() >= _maxSlot)
        return {.obstacle = &LocalizationManager::MaxedOnIslandLocalized()};
    return {inventory.GetExtraSlotCost(inventory.ExtraSlots() + 1)};
}

std::string SlotPurchasable::GoodsName() const { return LocalizationManager::ExtraInventorySlotLocalized(); }

void SlotPurchasable::Order(Player& player) const {
    Server::Instance->UnlockPocket(&player, static_cast<uint8_t>(player.Inventory()->ExtraSlots() + 1));
}
