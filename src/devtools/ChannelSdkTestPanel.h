#pragma once
#include "GameFramework/UI/UIManager.h"
#include <functional>

class Button;
class ChannelSDKManager;
class Label;
class ScrollView;
class TextField;

// Lets developers try login and ads, and says what comes of it.
class ChannelSdkTestPanel : public GameFramework::UIBase {
    COMPONENT(ChannelSdkTestPanel, UIBase)
public:
    GameFramework::UILayer uiLayer() const override {
        return GameFramework::UILayer::Background;
    } // ads cover it

protected:
    void OnCreate() override;

private:
    void SetStatus(const std::string& message);      // the latest comes first
    std::function<void()> Say(std::string_view key); // later
    void InitializeChannel();                        // the first time only
    void OnLoginComplete(bool result, const std::string& uid, const std::string& userName,
                         const std::string& parameter);
    void CheckAdReady();
    void ShowRewarded();
    void ShowInterstitial();
    void OnInputEndEdit(const std::string& input);

    Ref<ChannelSDKManager> channelManager;
    Ref<Label> _channel, _log;
    Ref<ScrollView> _logView;
    Ref<TextField> _input;
    Ref<Button> _closeButton, _initializeButton, _loginButton, _readyButton, _rewardedButton,
        _interstitialButton, _clearButton;
    std::string status;
    bool channelInitialized = false;
};
