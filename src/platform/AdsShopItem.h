#pragma once
#include "engine/scene/Component.h"

class Button;

ENUM(AdsShopRewardType, Gold, Invincibility, DamageBoost, HungerFull, HealthRegen)

// One gift of the shop.
class AdsShopItem : public Component {
    COMPONENT(AdsShopItem, Component)
public:
    // To who plays on this device.
    static void GrantReward(AdsShopRewardType type);

protected:
    void OnCreate() override;

private:
    Ref<Button> _adsButton;
    AdsShopRewardType _rewardType = AdsShopRewardType::Gold;
};
