#include "platform/AdsShopItem.h"
#include "economy/MoneyManager.h"
#include "engine/ui/Control.h"
#include "platform/AdsManager.h"
#include "player/Player.h"
#include "player/PlayerBuffManager.h"
#include "player/PlayerVitals.h"

FIELDS(AdsShopItem, _adsButton, _rewardType)

static constexpr float BuffSeconds = 60, DamageMultiplier = 2;
static constexpr float HealthRegenDuration = 120, HealthRegenPerSecond = 2;

void AdsShopItem::OnCreate() {
    _adsButton->OnClicked.Add(this, [this] {
        AdsManager::ShowAds([type = _rewardType] { GrantReward(type); }, "ads_shop_" + EnumName(_rewardType));
    });
}

void AdsShopItem::GrantReward(AdsShopRewardType type) {
    Player* player = *Player::LocalPlayer;
    if (!player) return;
    PlayerBuffManager& buffs = *PlayerBuffManager::Instance();
    switch (type) {
    case AdsShopRewardType::Gold:
        return MoneyManager::AddMoney(MoneyManager::MoneyForAd, player);
    case AdsShopRewardType::Invincibility:
        return buffs.ApplyBuff(PlayerBuffType::Invincibility, BuffSeconds, 1);
    case AdsShopRewardType::DamageBoost:
        return buffs.ApplyBuff(PlayerBuffType::DamageBoost, BuffSeconds, DamageMultiplier);
    case AdsShopRewardType::HungerFull:
        return player->Vitals()->RestoreFullness(PlayerVitals::MaxFullness);
    case AdsShopRewardType::HealthRegen:
        return buffs.ApplyBuff(PlayerBuffType::HealthRegen, HealthRegenDuration, HealthRegenPerSecond);
    }
}
