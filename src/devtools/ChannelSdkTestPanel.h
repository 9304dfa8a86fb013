#pragma once
#include "GameFramework/UI/UIManager.h"
#include <functional>

class Button;
class ChannelSDKManager;
class Label;
class ScrollView;
class TextField;

// Lets developers try login and ads, and shows the results.
class ChannelSdkTestPanel : public GameFramework::UIBase {
    COMPONENT(ChannelSdkTestPanel, UIBase)
public:
    // The lowest layer, so that ads can cover the panel.
    GameFramework::UILayer uiLayer() const override { return GameFramework::UILayer::Background; }

protected:
    void OnCreate() override;

private:
    void SetStatus(const std::string& message);      // adds a line on top
    std::function<void()> Say(std::string_view key); // shows that text when it is called
    // Does what a button says. An exception becomes a line of the log.
    void SafeCall(void (ChannelSdkTestPanel::*action)(), std::string_view operation);
    void InitializeChannel(); // works only once
    void Login();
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
