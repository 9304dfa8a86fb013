#include "platform/AdsManager.h"
#include "GameFramework/TimeUtils.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "engine/scene/Time.h"
#include "engine/storage/Preferences.h"
#include "platform/AdRewardAds.h"
#include "platform/AnalyticsManager.h"
#include "texts/LocalizationManager.h"

FIELDS(AdsManager, _ad)

static constexpr std::string_view AdsShownTodayKey = "AdsShownToday", LastAdShownDateKey = "LastAdShownDate",
                                  InterstitialRequestCountKey = "InterstitialRequestCount";
static constexpr int DailyAdLimit = 500, InterstitialSkipFirstNRequests = 3;
static constexpr double InterstitialInterval = 180; // seconds

void AdsManager::OnCreate() {
    _instance = this;
    AdOffer::OnTaken->Add(this, [](const AdOffer& offer) { ShowAds(offer.reward, offer.eventName); });
}

// ---- Ads with a reward

static std::string Today() { return GameFramework::TimeUtils::FormatLocal("%Y%m%d"); }

int AdsManager::AdsShownToday() {
    bool isToday = Preferences::GetString(LastAdShownDateKey) == Today();
    return isToday ? Preferences::GetInt(AdsShownTodayKey) : 0;
}

static void RecordAdShown() {
    Preferences::SetInt(AdsShownTodayKey, AdsManager::AdsShownToday() + 1);
    Preferences::SetString(LastAdShownDateKey, Today());
    Preferences::Save();
}

bool AdsManager::IsReadyRewardedAd() { return _instance && _instance->_ad->IsReadyRewardedAd(); }
void AdsManager::LoadAtOnce() {
    if (_instance) _instance->_ad->LoadAtOnce();
}
bool AdsManager::IsReadyInterstitialAd() { return _instance && _instance->_ad->IsReadyInterstitialAd(); }

void AdsManager::ShowAds(std::function<void()> completeFunc, std::string_view eventName) {
    if (!_instance || !AdsFeatures::Enabled()) return; // a friend may have joined since the ad was offered
    if (AdsShownToday() >= DailyAdLimit)
        return SecondTipUI::Show(LocalizationManager::Text("AdLimitReached"));
    AnalyticsManager::SendEventInternal(eventName);
    _instance->_lastRequest = Time::Real();
    _instance->_ad->ShowRewardedAd(AdsShownToday(), [completeFunc = std::move(completeFunc)] {
        RecordAdShown();
        completeFunc();
    });
}

// ---- Ads without a reward

// Also counts the request.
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
    _instance->_ad->ShowInterstitialAd(AdsShownToday(), std::move(completeFunc));
}
