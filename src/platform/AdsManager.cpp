#include "platform/AdsManager.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "core/PlayerManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Template.h"
#include "engine/storage/Preferences.h"
#include "frontend/LocalizationManager.h"
#include "platform/AdRewardAds.h"
#include "platform/AnalyticsManager.h"
#include <ctime>

FIELDS(AdsManager, _adTemplate)

static constexpr std::string_view AdsShownTodayKey = "AdsShownToday", LastAdShownDateKey = "LastAdShownDate";

bool AdsFeatures::Enabled() { return PlayerManager::Players->size() < 2; }

static std::string Today() {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    char text[16];
    return {text, std::strftime(text, sizeof text, "%Y%m%d", localtime_r(&now, &local))};
}

static int AdsShownToday() {
    return Preferences::GetString(LastAdShownDateKey) == Today() ? Preferences::GetInt(AdsShownTodayKey) : 0;
}

static void RecordAdShown() {
    Preferences::SetInt(AdsShownTodayKey, AdsShownToday() + 1);
    Preferences::SetString(LastAdShownDateKey, Today());
    Preferences::Save();
}

void AdsManager::ShowAds(std::function<void()> completeFunc, std::string_view eventName) {
    if (!_instance) return;
    int shown = AdsShownToday();
    if (shown >= DailyAdLimit) {
        LogWarning("Daily ad limit ({}) reached.", DailyAdLimit);
        return SecondTipUI::Show(LocalizationManager::Text("AdLimitReached"));
    }
    AnalyticsManager::SendEventInternal(eventName);
    AdRewardAds::ShowRewardedAd(_instance->_adTemplate, shown, [completeFunc = std::move(completeFunc)] {
        RecordAdShown();
        completeFunc();
    });
}
