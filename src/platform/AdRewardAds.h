#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

class Button;
class Label;
class Picture;
class Template;

// The islands advertise for themselves: a picture to look at for some seconds, while the game stands still. An ad network
// would take the place of this class.
class AdRewardAds : public Component {
    COMPONENT(AdRewardAds, Component)
public:
    // One ad after the other, by number. While one shows, another one is ignored.
    static void ShowRewardedAd(Template* plan, int number, std::function<void()> completeFunc);
    // Without a reward; false when none shows.
    static bool Close();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine Show(std::function<void()> completeFunc);

    static inline Static<Ref<AdRewardAds>> _shown;

    Ref<Object> _ads; // its children are what there is to be seen
    Ref<Label> _time;
    Ref<Picture> _bar;
    Ref<Button> _closeButton;
    int _seconds = 8;
};
