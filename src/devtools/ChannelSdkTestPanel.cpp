#include "devtools/ChannelSdkTestPanel.h"
#include "GameFramework/TimeUtils.h"
#include "engine/core/Log.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "platform/AdsManager.h"
#include "platform/ChannelAdDiagnostics.h"
#include "platform/ChannelSDKManager.h"
#include "platform/CloudStatic.h"
#include "platform/GameDataStatic.h"
#include "texts/LocalizationManager.h"

FIELDS(ChannelSdkTestPanel, channelManager, _channel, _log, _logView, _input, _closeButton, _loginButton,
       _readyButton, _rewardedButton, _interstitialButton, _cloudButton, _clearButton)

static constexpr int GoldOrGems = 100;

template<class... Values> static std::string Text(std::string_view key, const Values&... values) {
    return Format(LocalizationManager::Text(key), values...);
}

void ChannelSdkTestPanel::OnCreate() {
    SetCloseBtn(*_closeButton);
    _channel->SetText(Text("SdkChannel", ChannelSDKManager::uChannel));
    _loginButton->OnClicked.Add(this, [this] { channelManager->Login(); });
    _readyButton->OnClicked.Add(this,
                                [this] { SetStatus(Text("SdkAdReady", AdsManager::IsReadyRewardedAd())); });
    _rewardedButton->OnClicked.Add(this, &ChannelSdkTestPanel::ShowRewarded);
    _interstitialButton->OnClicked.Add(this, &ChannelSdkTestPanel::ShowInterstitial);
    _cloudButton->OnClicked.Add(this, &ChannelSdkTestPanel::CheckCloud);
    _clearButton->OnClicked.Add(this, [this] {
        status.clear();
        _log->SetText(status);
    });
    _input->OnSubmit.Add(this, &ChannelSdkTestPanel::OnInputEndEdit);
    channelManager->CompleteFunc = [this](bool result, const std::string& uid, const std::string& userName) {
        SetStatus(Text("SdkLogin", result, uid, userName));
        channelManager->SetLoginButtonsVisible(true);
    };
    ChannelAdDiagnostics::Error->Add(
        this, [this](const std::string& what) { SetStatus(Text("SdkAdError", what)); });
    ChannelAdDiagnostics::StateChanged->Add(
        this, [this](const std::string& what) { SetStatus(Text("SdkAdState", what)); });
}

void ChannelSdkTestPanel::SetStatus(const std::string& message) {
    LogInfo("[ChannelSdkTest] {}", message);
    status = GameFramework::TimeUtils::FormatLocal("%T") + "  " + message + "\n\n" + status;
    _log->SetText(status);
    _logView->ShowTop();
}

void ChannelSdkTestPanel::ShowRewarded() {
    SetStatus(Text("SdkAskRewarded"));
    AdsManager::ShowAds(Say("SdkRewarded"), "channel_sdk_test_rewarded");
}

void ChannelSdkTestPanel::ShowInterstitial() {
    SetStatus(Text("SdkAskInterstitial"));
    AdsManager::ShowInterstitialAd(true, Say("SdkInterstitial"));
}

std::function<void()> ChannelSdkTestPanel::Say(std::string_view key) {
    return [panel = Ref(this), key] {
        if (panel) panel->SetStatus(Text(key));
    };
}

// Whether what is stored there can be read again.
void ChannelSdkTestPanel::CheckCloud() {
    static const std::string Name = "test";
    auto works = Say("SdkDataWorks"), fails = Say("SdkDataFails");
    CloudStatic::SetUserData({{Name, Name}}, [works, fails](bool) {
        CloudStatic::GetUserData([=](const auto& data) { data && data->contains(Name) ? works() : fails(); });
    });
    auto fileWorks = Say("SdkFileWorks"), fileFails = Say("SdkFileFails");
    CloudStatic::UploadFile(Name, Name, [fileWorks, fileFails](bool) {
        CloudStatic::LoadFiles(Name,
                               [=](const auto& content) { content == Name ? fileWorks() : fileFails(); });
    });
}

void ChannelSdkTestPanel::OnInputEndEdit(const std::string& input) {
    if (input == "ads1") AdsManager::ShowInterstitialAd(false, [] {});
    if (input == "ads2") AdsManager::ShowAds([] {}, "show_ads");
    if (input == "gold") GameDataStatic::AddPlayerStat(StatesType::gold, GoldOrGems);
    if (input == "gem") GameDataStatic::AddPlayerStat(StatesType::gem, GoldOrGems);
}
