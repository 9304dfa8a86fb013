#include "economy/ItemPurchasable.h"
#include "core/Server.h"
#include "engine/scene/Template.h"
#include "fishing/FishingRod.h"
#include "items/Item.h"
#include "player/Player.h"
#include "player/PlayerHands.h"
#include "player/PlayerHolding.h"
#include "player/PlayerInventory.h"
#include "texts/LocalizationManager.h"

FIELDS(ItemPurchasable, _itemToPurchase)

const Item& ItemPurchasable::Kind() const { return *_itemToPurchase->Get<Item>(); }

::Mesh* ItemPurchasable::GoodsMesh() const { return Kind().Mesh(); }
std::optional<int> ItemPurchasable::ListPrice() const { return PriceOf(Kind().Cost()); }

Purchasable::Offer ItemPurchasable::GetOffer(const Player& player) const {
    bool hasRoom = player.Inventory()->CanStorePickup();
    return {PriceOf(Kind().Cost()), hasRoom ? nullptr : &LocalizationManager::Text("InventoryFull")};
}

std::string ItemPurchasable::GoodsName() const { return Kind().GetName(); }
bool ItemPurchasable::AreGoodsLong() const { return Kind().Get<FishingRod>(); }

void ItemPurchasable::Order(Player& player) const { Order(player, false); }
void ItemPurchasable::OrderFree(Player& player) const { Order(player, true); }

void ItemPurchasable::Order(Player& player, bool isFree) const {
    player.Hands()->PrepareForPurchasedItem(Kind().ID());
    Server::Instance->BuyItem(Kind().ID(), &player, player.Holding()->HeldItem(), Goods()->Position(),
                              Goods()->Rotation(), isFree);
}
