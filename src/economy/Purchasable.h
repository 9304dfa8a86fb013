#pragma once
#include "items/Interactable.h"
#include <optional>

class AudioSource;
class Mesh;
class ParticleSystem;

// Something for sale where it stands. Who looks at it reads what it is and costs, in red while he can't have it. The
// host asks the same stand the same question before it takes the money: see PurchaseCommands.h.
//
// A new kind says what it offers, and which command buys it. Its scene takes World/Shops/Stand as base, where the goods are
// shown that the kind or the scene puts there.
class Purchasable : public Interactable {
    COMPONENT(Purchasable, Interactable)
public:
    // To one player, now.
    struct Offer {
        int price = 0;
        const std::string* obstacle = nullptr; // why he can't have it, whatever he pays
        bool operator==(const Offer&) const = default;
    };
    virtual Offer GetOffer(const Player&) const { return {}; }
    // Host only. False, and nothing is paid, when he can't have it.
    bool SellTo(Player& buyer) const;

    // For who plays on this device, if he looks at an ad instead of paying.
    static bool ShopAdButtonVisible();
    void TryObtainFromAd();

    void Hover() override;
    void UnHover() override;
    void Interact(Player* player) override;

protected:
    void OnCreate() override;

    // What stands there; the scene's own when there is none.
    virtual ::Mesh* GoodsMesh() const { return nullptr; }
    // For all to read from afar; none when everyone has a price of his own.
    virtual std::optional<int> ListPrice() const { return std::nullopt; }
    virtual std::string GoodsName() const { return {}; }
    virtual std::string Description(const Player&) const { return {}; }
    // Asks the host for it.
    virtual void Order(Player&) const {}

    int PriceOf(int cost) const { return _isFree ? 0 : cost; }
    Object* Goods() const { return _goods; }

private:
    void ArrangeGoods();
    void ShowOffer(const Player& player);
    bool CanObtainFromAd(const Player& player) const { return !GetOffer(player).obstacle; }
    void GrantFromAd(Player& player);
    void Sell(Player& buyer);
    void Lift(float height);
    void Restock();

    bool _isFree = false;
    Ref<AudioSource> _soldSound; // when somebody here buys it; none: only coins
    Ref<ParticleSystem> _soldParticles;

    Ref<Object> _goods;
    Vec3 _goodsPlace, _goodsScale;
    Offer _offer; // as it is shown
    const std::string* _obstacle = nullptr; // the same: his, or the purse's
    double _nextSale = 0;
};
