#include "economy/BaitPurchasable.h"
#include "core/GameInfo.h"
#include "core/Server.h"
#include "fishing/BaitInfo.h"
#include "player/Player.h"

FIELDS(BaitPurchasable, _bait)

::Mesh* BaitPurchasable::GoodsMesh() const { return _bait->Mesh(); }
std::optional<int> BaitPurchasable::ListPrice() const { return PriceOf(_bait->Cost()); }

Purchasable::Offer BaitPurchasable::GetOffer(const Player&) const { return {PriceOf(_bait->Cost())}; }
std::string BaitPurchasable::GoodsName() const { return _bait->NameLocalized(); }
std::string BaitPurchasable::Description(const Player&) const { return _bait->Description(); }

void BaitPurchasable::Order(Player& player) const {
    Server::Instance->BuyBait(&player, GameInfo::GetIndexOfBait(_bait), PriceOf(_bait->Cost()));
}
