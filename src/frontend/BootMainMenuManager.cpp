#include "frontend/BootMainMenuManager.h"
#include "audio/MusicManager.h"
#include "engine/core/Format.h"
#include "engine/math/Math.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "frontend/Options.h"
#include "platform/AnalyticsManager.h"
#include "platform/ChannelSDKManager.h"
#include "platform/PrivacyPolicyManager.h"
#include "texts/LocalizationManager.h"

FIELDS(BootMainMenuManager, _channel, _privacy, _progress, loadingSlider, loadingText)
METHODS(BootMainMenuManager, StartChannelLogin)

static constexpr float ProgressSpeed = 3; // shares of the bar per second
static constexpr float Built = 0.9f;      // progress when the scene is built and its components start
static constexpr float Resolving = 0.99f;

void BootMainMenuManager::OnStart() {
    Options::ApplyAll();
    Scenes::Load("Harbor"); // painting the harbor takes a while at the game's first start
    MusicManager::PlayMusic("MainMenu");
    loadingText->SetText(LocalizationManager::Text("LoggingIn"));
    _channel->CompleteFunc = [this](bool result, const std::string& uid, const std::string& uname,
                                    const std::string&) { CompleteFunc(result, uid, uname); };
    _privacy->Show([this] { StartChannelLogin(); });
    AnalyticsManager::SendEventInternal("main_menu_open");
}

void BootMainMenuManager::StartChannelLogin() {
    _progress->SetActive(true);
    IStartChannelLogin();
}

Routine BootMainMenuManager::IStartChannelLogin() {
    co_await EndOfFrame{};
    _channel->Login();
}

void BootMainMenuManager::CompleteFunc(bool result, const std::string& uid, const std::string& uname) {
    if (result) {
        ChannelSDKManager::uid = uid;
        ChannelSDKManager::uName = uname;
        if (!_loading.IsRunning()) _loading = LoadSceneAsync("Game");
    } else {
        _progress->SetActive(false);
        _channel->SetLoginButtonsVisible(true);
    }
    AnalyticsManager::SendEventInternal(Format("channel_login_complete_{}", result ? "success" : "failed"));
}

Routine BootMainMenuManager::LoadSceneAsync(std::string sceneName) {
    SceneWorkRef load = Scenes::Load(sceneName, true);
    for (float shown = 0; !load->done;) {
        shown = MoveTowards(shown, load->progress < Built ? load->progress : 1,
                            ProgressSpeed * Time::RealDelta());
        loadingSlider->SetValue(shown);
        loadingText->SetText(shown >= Resolving
                                 ? LocalizationManager::Text("Resolving")
                                 : Format(LocalizationManager::Text("LoadingShare"), shown * 100));
        co_await NextFrame{};
    }
}
