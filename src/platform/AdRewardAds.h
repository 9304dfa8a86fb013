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

// The islands advertise for themselves: a picture to look at for some seconds, while the game stands still. An ad network
// would take the place of this class. Its object is only active while an ad shows.
class AdRewardAds : public Component {
    COMPONENT(AdRewardAds, Component)
public:
    // One ad after the other, by number. While one shows, another one is ignored.
    void ShowRewardedAd(int number, std::function<void()> completeFunc);
    void ShowInterstitialAd(int number,
                            std::function<void()> completeFunc); // is called at once; nothing is given
    static bool IsReady() { return !_shown; }
    // Without a reward; false when none shows.
    static bool Close();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    bool Show(int number);

    static inline Static<Ref<AdRewardAds>> _shown;

    Ref<GameFramework::StateWidget> _ads; // what there is to be seen
    Ref<Label> _time;
    Ref<Picture> _bar;
    Ref<Button> _closeButton;
    int _seconds = 8;

    double _end = 0; // real time
    int _secondsLeft = 0;
    std::function<void()> _completeFunc; // none: there is nothing to be earned
};
