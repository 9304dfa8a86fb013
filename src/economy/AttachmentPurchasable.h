#pragma once
#include "economy/Purchasable.h"

class AttachmentInfo;

// Sells a part for the gun in the buyer's hand, if the part fits.
class AttachmentPurchasable : public Purchasable {
    COMPONENT(AttachmentPurchasable, Purchasable)
public:
    const AttachmentInfo* Info() const { return _info; }
    Offer GetOffer(const Player& player) const override;

protected:
    bool HasGoods() const override { return _info; }
    ::Mesh* GoodsMesh() const override;
    std::string GoodsName() const override;
    std::string Description(const Player&) const override;
    void Order(Player& player) const override;

private:
    AttachmentInfo* _info = nullptr;
};
