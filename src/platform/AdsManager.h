#pragma once
#include "economy/AdOffer.h"
#include "engine/scene/Component.h"

class AdRewardAds;

// Shows an ad, and gives the player a reward for it:
//     AdsManager::ShowAds([player = Ref(player)] { … }, "player_hp_recover");
// The function is called when the ad has ended; it isn't called if the player closes the ad. By then the objects that
// the function needs may be gone, so it keeps Refs to them. Stands in the scene "Game".
class AdsManager : public Component {
    COMPONENT(AdsManager, Component)
public:
    // `eventName`: name of the event in the analytics.
    static void ShowAds(std::function<void()> completeFunc, std::string_view eventName);
    static bool IsReadyRewardedAd();
    static void LoadAtOnce(); // the next ad with a reward
    static bool IsReadyInterstitialAd();
    static int AdsShownToday(); // only ads with a reward that the player has watched to the end

    // Shows an ad without a reward, and calls `completeFunc` at once. Unless forced, it shows no ad for the first three
    // calls after the game was installed, and does nothing within three minutes after another ad.
    static void ShowInterstitialAd(bool isForce, std::function<void()> completeFunc);

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<AdsManager>> _instance;

    Ref<AdRewardAds> _ad;
    double _lastRequest = -120; // real time
};
