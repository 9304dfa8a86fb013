#pragma once
#include "items/Interactable.h"
#include <optional>

class AudioSource;
class Mesh;
class ParticleSystem;

// A shop stand with something for sale. A player who looks at it reads what the goods are and cost, in red while the
// player can't have them. Before the host takes the money, it asks the same stand for its offer: see
// PurchaseCommands.h.
//
// A new kind of stand says what it offers, and which command buys that. Its template has the base World/Shops/Stand,
// and the goods are shown there.
class Purchasable : public Interactable {
    COMPONENT(Purchasable, Interactable)
public:
    // What the stand offers to one player now.
    struct Offer {
        int price = 0;
        const std::string* obstacle = nullptr; // why the player can't have it at any price
        bool operator==(const Offer&) const = default;
    };
    virtual Offer GetOffer(const Player&) const { return {}; }
    // Host only. False if the player can't have it; then nothing is paid.
    bool SellTo(Player& buyer) const;

    // The local player looks at an ad instead of paying.
    static bool ShopAdButtonVisible();
    void TryObtainFromAd();

    void Hover() override;
    void UnHover() override;
    void Interact(Player* player) override;

protected:
    void OnCreate() override;

    // The model of the goods; none: that of the scene.
    virtual ::Mesh* GoodsMesh() const { return nullptr; }
    // The price on the tag; none if it differs between players.
    virtual std::optional<int> ListPrice() const { return std::nullopt; }
    virtual std::string GoodsName() const { return {}; }
    virtual std::string Description(const Player&) const { return {}; }
    virtual bool AreGoodsLong() const { return false; } // their name stands at their middle, not above them
    // Asks the host to sell.
    virtual void Order(Player&) const {}
    // The same after an ad. Ads are shown to hosts only.
    virtual void OrderFree(Player& player) const;
    // The local player has ordered for money, not for an ad.
    virtual void OnPaid() const {}

    int PriceOf(int cost) const { return _isFree ? 0 : cost; }
    Object* Goods() const { return _goods; }

private:
    void ArrangeGoods();
    void ShowOffer(const Player& player);
    bool CanObtainFromAd(const Player& player) const { return !GetOffer(player).obstacle; }
    void GrantFromAd(Player& player);
    void HandOver();
    void Lift(float height);
    void Restock();

    bool _isFree = false;
    Ref<AudioSource> _soldSound; // played when the local player buys; none: only the sound of coins
    Ref<ParticleSystem> _soldParticles;

    Ref<Object> _goods;
    Vec3 _goodsPlace, _goodsScale;
    Offer _offer; // as it is shown
    // Why the local player can't buy now; too little money counts, too.
    const std::string* _obstacle = nullptr;
    double _nextSale = 0;
};
