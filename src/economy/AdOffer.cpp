#include "economy/AdOffer.h"
#include "core/GameRules.h"
#include "core/PlayerManager.h"
#include "economy/DailyTaskManager.h"

bool AdsFeatures::Enabled() { return GameRules::Current->Ads && PlayerManager::Players->size() < 2; }

bool AdsFeatures::MayDeliver() {
    return Enabled() && DailyTaskManager::CanExecutions(DailyTaskManager::DeliveryAdsKey);
}
