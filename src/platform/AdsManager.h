#pragma once
#include "economy/AdOffer.h"
#include "engine/scene/Component.h"

class AdRewardAds;

// A reward for looking at an ad:
//     AdsManager::ShowAds([player = Ref(player)] { … }, "player_hp_recover");
// The function is called when the player has seen all of the ad, and never when the player has closed it. Whatever the
// function needs may be gone by then, so it keeps Refs. Stands in the scene "Game".
class AdsManager : public Component {
    COMPONENT(AdsManager, Component)
public:
    // `eventName` is what analytics calls the ad.
    static void ShowAds(std::function<void()> completeFunc, std::string_view eventName);
    static bool IsReadyRewardedAd();
    static bool IsReadyInterstitialAd();
    static int AdsShownToday(); // with a reward, and to their end

    // An ad without a reward; `completeFunc` is called when the ad shows. Unless forced, the first three ads of an
    // installation are skipped and count as shown, and an ad comes three minutes after another one at the earliest.
    static void ShowInterstitialAd(bool isForce, std::function<void()> completeFunc);

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<AdsManager>> _instance;

    Ref<AdRewardAds> _ad;
    double _lastRequest = -120; // real time
};
