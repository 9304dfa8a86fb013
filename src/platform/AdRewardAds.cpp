#include "platform/AdRewardAds.h"
#include "GameFramework/UI/StateWidget.h"
#include "GameFramework/UI/UiMath.h"
#include "engine/core/Format.h"
#include "engine/scene/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "frontend/LocalizationManager.h"
#include "player/InputBlock.h"
#include <cmath>

FIELDS(AdRewardAds, _ads, _time, _bar, _closeButton, _seconds)

static InputBlock standingStill([] { return Time::Scale() == 0; });

void AdRewardAds::OnCreate() {
    _closeButton->OnClicked.Add(this, [] { Close(); });
}

void AdRewardAds::ShowRewardedAd(int number, std::function<void()> completeFunc) {
    if (_shown) return;
    _shown = this;
    _end = Time::Real() + _seconds;
    _completeFunc = std::move(completeFunc);
    _ads->SetState(GameFramework::UiMath::RepeatIndex(number, _ads->stateCount()));
    object.SetActive(true);
}

bool AdRewardAds::Close() {
    if (!_shown) return false;
    _shown->object.SetActive(false);
    return true;
}

void AdRewardAds::OnEnable() { Time::SetScale(0); }

void AdRewardAds::OnDisable() {
    Time::SetScale(1);
    _shown = nullptr;
}

void AdRewardAds::OnFrame() {
    auto left = static_cast<float>(_end - Time::Real());
    _bar->SetFill(1 - left / static_cast<float>(_seconds));
    auto secondsLeft = static_cast<int>(std::ceil(left));
    if (std::exchange(_secondsLeft, secondsLeft) != secondsLeft)
        _time->SetText(Format(LocalizationManager::Text("AdSecondsLeft"), secondsLeft));
    if (left > 0) return;
    auto completeFunc = std::move(_completeFunc); // may show the next one
    Close();
    completeFunc();
}
