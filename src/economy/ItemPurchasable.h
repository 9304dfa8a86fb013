#pragma once
#include "economy/Purchasable.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"

class Item;
class Template;

// Sells items of one kind. A bought item goes straight into the buyer's hands.
class ItemPurchasable : public Purchasable {
    COMPONENT(ItemPurchasable, Purchasable)
public:
    static inline Static<Event<>> OnItemBought; // by this peer's player, for money

    const Item& Kind() const;
    Offer GetOffer(const Player& player) const override;

protected:
    bool HasGoods() const override { return _itemToPurchase; }
    ::Mesh* GoodsMesh() const override;
    std::optional<int> ListPrice() const override;
    std::string GoodsName() const override;
    bool AreGoodsLong() const override;
    void Order(Player& player) const override;
    void OrderFree(Player& player) const override;
    void OnPaid() const override { OnItemBought(); }

private:
    void Order(Player& player, bool isFree) const;

    Template* _itemToPurchase = nullptr;
};
