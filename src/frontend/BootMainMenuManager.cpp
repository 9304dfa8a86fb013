#include "frontend/BootMainMenuManager.h"
#include "audio/MusicManager.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Time.h"
#include "engine/storage/Http.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "frontend/Options.h"
#include "platform/AnalyticsManager.h"
#include "platform/ChannelSDKManager.h"
#include "platform/PrivacyPolicyManager.h"
#include "texts/LocalizationManager.h"

FIELDS(BootMainMenuManager, _channel, _privacy, _progress, loadingSlider, loadingText, _probeAddress)
METHODS(BootMainMenuManager, StartChannelLogin, CheckConnection)

static constexpr float ProgressSpeed = 3; // shares of the bar per second
static constexpr float Built = 0.9f;      // progress when the scene is built and its components start
static constexpr float Resolving = 0.99f;
static constexpr double TimedLoad = 1; // seconds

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

Routine BootMainMenuManager::LoadScene(std::string sceneName) {
    co_await EndOfFrame{};
    for (double start = Time::Real(), share = 0; share < 1; share = (Time::Real() - start) / TimedLoad) {
        loadingSlider->SetValue(static_cast<float>(share));
        loadingText->SetText(Format(LocalizationManager::Text("LoadingShare"), share * 100));
        co_await NextFrame{};
    }
    loadingSlider->SetValue(1);
    loadingText->SetText(LocalizationManager::Text("LoadingScene"));
    co_await EndOfFrame{};
    Scenes::LoadNow(sceneName, true);
}

void BootMainMenuManager::CheckConnection() {
    Http::Get(_probeAddress, this, [](const HttpAnswer& answer) {
        LogInfo("{}", answer.problem.empty() ? answer.content : "Error: " + answer.problem);
    });
}
