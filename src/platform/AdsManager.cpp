#include "platform/AdsManager.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "economy/DailyTaskManager.h"
#include "engine/scene/Time.h"
#include "engine/storage/Preferences.h"
#include "platform/AdRewardAds.h"
#include "platform/AnalyticsManager.h"
#include "texts/LocalizationManager.h"

FIELDS(AdsManager, _ad)

static constexpr std::string_view InterstitialRequestCountKey = "InterstitialRequestCount";
static constexpr int InterstitialSkipFirstNRequests = 3;
static constexpr double InterstitialInterval = 180; // seconds

void AdsManager::OnCreate() {
    _instance = this;
    AdOffer::OnTaken->Add(this, [](const AdOffer& offer) {
        (offer.isDelivery ? ShowDeliveryAds : ShowAds)(offer.reward, offer.eventName);
    });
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
