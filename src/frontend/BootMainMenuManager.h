#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

class ChannelSDKManager;
class Label;
class PrivacyPolicyManager;
class Slider;

// The game's first screen: logs the player in and loads the game.
class BootMainMenuManager : public Component {
    COMPONENT(BootMainMenuManager, Component)
public:
    void StartChannelLogin();
    // For other ways to begin: fills the bar within a second, then loads the scene at once. Not used yet.
    Routine LoadScene(std::string sceneName);
    void CheckConnection(); // the log tells what a public page answers

protected:
    void OnStart() override;

private:
    Routine IStartChannelLogin();
    void CompleteFunc(bool result, const std::string& uid, const std::string& uname);
    Routine LoadSceneAsync(std::string sceneName);

    Ref<ChannelSDKManager> _channel;
    Ref<PrivacyPolicyManager> _privacy;
    Ref<Object> _progress; // hidden while the player has to log in
    Ref<Slider> loadingSlider;
    Ref<Label> loadingText;
    std::string _probeAddress; // of that page
    Routine _loading;
};
