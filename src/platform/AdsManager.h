#pragma once
#include "economy/AdOffer.h"
#include "engine/scene/Component.h"

class AdRewardAds;

// A reward for looking at an ad:
//     AdsManager::ShowAds([player = Ref(player)] { … }, "player_hp_recover");
// It is called when the player has seen all of the ad, and never when he turned away. Whatever it needs may be gone by then:
// it keeps Refs. Stands in the scene "Game".
class AdsManager : public Component {
    COMPONENT(AdsManager, Component)
public:
    // `eventName` is what analytics calls it.
    static void ShowAds(std::function<void()> completeFunc, std::string_view eventName);
    // The same for what has its price otherwise. It can only be done a few times a day, or nobody would fish any more.
    static void ShowDeliveryAds(std::function<void()> completeFunc, std::string_view eventName);

    // One without a reward; `completeFunc` is called when it shows. Unless forced it spares new players, who are taken to
    // have seen it, and comes three minutes after another ad at the earliest.
    static void ShowInterstitialAd(bool isForce, std::function<void()> completeFunc);

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<AdsManager>> _instance;

    Ref<AdRewardAds> _ad;
    double _lastRequest = -120; // real time
};
