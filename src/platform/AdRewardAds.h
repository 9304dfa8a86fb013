#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

namespace GameFramework {
class StateWidget;
}
class Button;
class Label;
class Picture;

// Stands in for an ad network: the islands advertise for themselves. An ad is a picture to look at for half a minute. The
// game stands still meanwhile, unless others play in the same world. The next ad with a reward takes some minutes to load.
// The object is only active while an ad is shown.
class AdRewardAds : public Component {
    COMPONENT(AdRewardAds, Component)
public:
    // One ad after the other, by number. While an ad shows, requests for others are ignored.
    void ShowRewardedAd(int number,
                        std::function<void()> completeFunc); // tells the player when none is loaded
    void ShowInterstitialAd(int number, std::function<void()> completeFunc); // completes at once
    bool IsReadyRewardedAd() const { return !_shown && SecondsToLoad() <= 0; }
    bool IsReadyInterstitialAd() const { return !_shown; }

    static bool IsShown() { return *_shown; }
    // The player gets no reward. False when no ad shows.
    static bool Close();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    bool Show(int number);
    double SecondsToLoad() const;

    static inline Static<Ref<AdRewardAds>> _shown;

    Ref<GameFramework::StateWidget> _ads; // what there is to be seen
    Ref<Label> _time;
    Ref<Picture> _bar;
    Ref<Button> _closeButton;
    float _seconds = 30;        // that an ad lasts
    float _secondsToLoad = 300; // from the start of one ad with a reward to the next

    double _end = 0, _loadedAt = 0; // real time
    int _secondsLeft = 0;
    std::function<void()> _completeFunc; // none: the ad has no reward
};
