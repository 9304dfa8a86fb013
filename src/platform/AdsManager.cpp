#include "platform/AdsManager.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "core/PlayerManager.h"
#include "frontend/LocalizationManager.h"
#include "modes/arena/DurorOzudiMode.h"
#include "platform/AdRewardAds.h"
#include "platform/AnalyticsManager.h"
#include "platform/DailyTaskManager.h"

FIELDS(AdsManager, _ad)

bool AdsFeatures::Enabled() { return PlayerManager::Players->size() < 2 && !DurorOzudiMode::Active; }

bool AdsFeatures::MayDeliver() {
    return Enabled() && DailyTaskManager::CanExecutions(DailyTaskManager::DeliveryAdsKey);
}

void AdsManager::ShowDeliveryAds(std::function<void()> completeFunc, std::string_view eventName) {
    if (!AdsFeatures::MayDeliver()) return SecondTipUI::Show(LocalizationManager::Text("AdLimitReached"));
    ShowAds(
        [completeFunc = std::move(completeFunc)] {
            DailyTaskManager::AddTaskCount(DailyTaskManager::DeliveryAdsKey);
            completeFunc();
        },
        eventName);
}

void AdsManager::ShowAds(std::function<void()> completeFunc, std::string_view eventName) {
    if (!_instance) return;
    if (!DailyTaskManager::CanExecutions(DailyTaskManager::AdsKey))
        return SecondTipUI::Show(LocalizationManager::Text("AdLimitReached"));
    AnalyticsManager::SendEventInternal(eventName);
    int shown = DailyTaskManager::GetTaskCount(DailyTaskManager::AdsKey);
    _instance->_ad->ShowRewardedAd(shown, [completeFunc = std::move(completeFunc)] {
        DailyTaskManager::AddTaskCount(DailyTaskManager::AdsKey);
        completeFunc();
    });
}
