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

// Shows ads. There is no ad network yet, so the ads are pictures of the game's own islands. An ad lasts half a minute.
// After a reward, the player has to wait some minutes for the next ad that gives one. The object is active only while an
// ad is shown.
class AdRewardAds : public Component {
    COMPONENT(AdRewardAds, Component)
public:
    // `number` chooses the picture. Both do nothing while another ad is shown.
    // Calls `completeFunc` at the end of the ad. If it's too early for the next ad, tells the player how long to wait.
    void ShowRewardedAd(int number, std::function<void()> completeFunc);
    void ShowInterstitialAd(int number, std::function<void()> completeFunc); // calls it at once
    bool IsReadyRewardedAd() const { return !_shown && SecondsToLoad() <= 0; }
    bool IsReadyInterstitialAd() const { return !_shown; }
    void LoadAtOnce() { _loadedAt = 0; } // the player needn't wait for the next ad with a reward

    static bool IsShown() { return *_shown; }
    // Ends the ad without a reward; the player may watch it later. Returns false if no ad is shown.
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

    Ref<GameFramework::StateWidget> _ads; // the pictures
    Ref<Label> _time;
    Ref<Picture> _bar;
    Ref<Button> _closeButton;
    float _seconds = 30;        // length of an ad
    float _secondsToLoad = 300; // from the start of one ad with a reward to the next

    double _end = 0, _loadedAt = 0; // real time
    int _secondsLeft = 0;
    std::function<void()> _completeFunc; // none if the ad has no reward
};
