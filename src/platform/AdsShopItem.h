#pragma once
#include "engine/scene/Component.h"

class Button;

ENUM(AdsShopRewardType, Gold, Invincibility, DamageBoost, HungerFull, HealthRegen)

// A gift in the AdsShopPanel.
class AdsShopItem : public Component {
    COMPONENT(AdsShopItem, Component)
public:
    // Gives the reward to the local player.
    static void GrantReward(AdsShopRewardType type);

protected:
    void OnCreate() override;

private:
    Ref<Button> _adsButton;
    AdsShopRewardType _rewardType = AdsShopRewardType::Gold;
};
