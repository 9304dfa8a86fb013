#include "platform/AdRewardAds.h"
#include "GameFramework/TimeUtils.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/StateWidget.h"
#include "GameFramework/UI/UiMath.h"
#include "engine/core/Format.h"
#include "engine/scene/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "platform/ChannelAdDiagnostics.h"
#include "player/InputBlock.h"
#include "texts/LocalizationManager.h"
#include <cmath>

FIELDS(AdRewardAds, _ads, _time, _bar, _closeButton, _seconds, _secondsToLoad)

static InputBlock standingStill([] { return AdRewardAds::IsShown() || Time::Scale() == 0; });

void AdRewardAds::OnCreate() {
    _closeButton->OnClicked.Add(this, [] { Close(); });
}

bool AdRewardAds::Show(int number) {
    if (_shown) {
        ChannelAdDiagnostics::ReportError("another ad is still there");
        return false;
    }
    _shown = this;
    _end = Time::Real() + _seconds;
    _completeFunc = nullptr;
    _ads->SetState(GameFramework::UiMath::RepeatIndex(number, _ads->stateCount()));
    object.SetActive(true);
    return true;
}

void AdRewardAds::ShowRewardedAd(int number, std::function<void()> completeFunc) {
    if (double seconds = SecondsToLoad(); seconds > 0 && !_shown) {
        ChannelAdDiagnostics::ReportError("the next ad isn't loaded yet");
        std::string clock = GameFramework::TimeUtils::FormatElapsedSeconds(std::ceil(seconds)).substr(3);
        return SecondTipUI::Show(Format(LocalizationManager::Text("AdNotReady"), clock));
    }
    if (!Show(number)) return;
    _completeFunc = std::move(completeFunc);
    _loadedAt = Time::Real() + _secondsToLoad;
}

double AdRewardAds::SecondsToLoad() const { return _loadedAt - Time::Real(); }

void AdRewardAds::ShowInterstitialAd(int number, std::function<void()> completeFunc) {
    if (Show(number)) completeFunc();
}

bool AdRewardAds::Close() {
    if (!_shown) return false;
    // An ad that was closed before the reward is still there.
    if (_shown->_completeFunc) _shown->LoadAtOnce();
    _shown->object.SetActive(false);
    return true;
}

void AdRewardAds::OnEnable() { ChannelAdDiagnostics::ReportState("an ad is shown"); }

void AdRewardAds::OnDisable() {
    _shown = nullptr;
    ChannelAdDiagnostics::ReportState("no ad is shown");
}

void AdRewardAds::OnFrame() {
    auto left = static_cast<float>(_end - Time::Real());
    _bar->SetFill(1 - left / _seconds);
    auto secondsLeft = static_cast<int>(std::ceil(left));
    if (std::exchange(_secondsLeft, secondsLeft) != secondsLeft)
        _time->SetText(
            Format(LocalizationManager::Text(_completeFunc ? "AdSecondsLeft" : "AdEndsIn"), secondsLeft));
    if (left > 0) return;
    auto completeFunc = std::exchange(_completeFunc, nullptr); // a copy: the function may show the next ad
    Close();
    if (completeFunc) completeFunc();
}
