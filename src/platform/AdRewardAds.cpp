#include "platform/AdRewardAds.h"
#include "engine/core/Format.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "frontend/LocalizationManager.h"
#include "player/InputBlock.h"
#include <cmath>

FIELDS(AdRewardAds, _ads, _time, _bar, _closeButton, _seconds)

static InputBlock standingStill([] { return Time::Scale() == 0; });

void AdRewardAds::ShowRewardedAd(Template* plan, int number, std::function<void()> completeFunc) {
    if (_shown) return;
    _shown = Instantiate(plan)->Get<AdRewardAds>();
    const auto& ads = _shown->_ads->Children();
    ads[static_cast<size_t>(number) % ads.size()]->SetActive(true);
    _shown->Show(std::move(completeFunc));
}

bool AdRewardAds::Close() {
    if (!_shown) return false;
    Destroy(&_shown->object);
    return true;
}

void AdRewardAds::OnCreate() {
    Time::SetScale(0);
    _closeButton->OnClicked.Add(this, [] { Close(); });
}

void AdRewardAds::OnDestroy() { Time::SetScale(1); }

Routine AdRewardAds::Show(std::function<void()> completeFunc) {
    double end = Time::Real() + _seconds;
    while (Time::Real() < end) {
        auto left = static_cast<float>(end - Time::Real());
        _time->SetText(Format(LocalizationManager::Text("AdSecondsLeft"), std::ceil(left)));
        _bar->SetFill(1 - left / static_cast<float>(_seconds));
        co_await NextFrame{};
    }
    Close();
    completeFunc();
}
