#include "platform/AdsManager.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "core/PlayerManager.h"
#include "engine/scene/Time.h"
#include "engine/storage/Preferences.h"
#include "modes/arena/DurorOzudiMode.h"
#include "platform/AdRewardAds.h"
#include "platform/AnalyticsManager.h"
#include "platform/DailyTaskManager.h"
#include "texts/LocalizationManager.h"

FIELDS(AdsManager, _ad)

static constexpr std::string_view InterstitialRequestCountKey = "InterstitialRequestCount";
static constexpr int InterstitialSkipFirstNRequests = 3;
static constexpr double InterstitialInterval = 180; // seconds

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

static int NextAd() { return DailyTaskManager::GetTaskCount(DailyTaskManager::AdsKey); }

void AdsManager::ShowAds(std::function<void()> completeFunc, std::string_view eventName) {
    if (!_instance || !AdsFeatures::Enabled()) return; // somebody may have joined since it was offered
    if (!DailyTaskManager::CanExecutions(DailyTaskManager::AdsKey))
        return SecondTipUI::Show(LocalizationManager::Text("AdLimitReached"));
    AnalyticsManager::SendEventInternal(eventName);
    _instance->_lastRequest = Time::Real();
    _instance->_ad->ShowRewardedAd(NextAd(), [completeFunc = std::move(completeFunc)] {
        DailyTaskManager::AddTaskCount(DailyTaskManager::AdsKey);
        completeFunc();
    });
}

// Counts the first ones of an installation.
static bool ShouldSkipInterstitialThisTime() {
    int skipped = std::max(Preferences::GetInt(InterstitialRequestCountKey, 0), 0);
    if (skipped >= InterstitialSkipFirstNRequests) return false;
    Preferences::SetInt(InterstitialRequestCountKey, skipped + 1);
    Preferences::Save();
    return true;
}

void AdsManager::ShowInterstitialAd(bool isForce, std::function<void()> completeFunc) {
    if (!_instance) return;
    if (!isForce && ShouldSkipInterstitialThisTime()) return completeFunc();
    if (!isForce && Time::Real() - _instance->_lastRequest < InterstitialInterval) return;
    _instance->_lastRequest = Time::Real();
    _instance->_ad->ShowInterstitialAd(NextAd(), std::move(completeFunc));
}
