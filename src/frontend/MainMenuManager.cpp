#include "frontend/MainMenuManager.h"
#include "GameFramework/Setter.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/TopCanvasManager.h"
#include "GameFramework/UI/UIManager.h"
#include "audio/MusicManager.h"
#include "boat/SelfDrivingBoat.h"
#include "core/ConnectionManager.h"
#include "core/SaveManager.h"
#include "core/SteamManager.h"
#include "effects/ShaderManager.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Time.h"
#include "frontend/ButtonManager.h"
#include "frontend/CanvasManager.h"
#include "frontend/PauseManager.h"
#include "hud/HudCanvases.h"
#include "modes/arena/DurorOzudiMode.h"
#include "modes/cottage/PlacementSceneEntry.h"
#include "player/InputBlock.h"
#include "player/Player.h"
#include "texts/LocalizationManager.h"

FIELDS(MainMenuManager, _menuCam)

static constexpr std::string_view MenuMusic = "MainMenu";
static constexpr double LongestWait = 30; // seconds of real time

static InputBlock inMenu([] { return *MainMenuManager::IsInMenu; });

void MainMenuManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    IsInMenu = true;
    IsStartingGame = false;
    ConnectionManager::OnConnecting->Add(this, &CrashAnimation);
    ConnectionManager::OnConnectionLost->Add(this, [] { OnConnectionLost(); });
    _menuCam->object.SetActive(false); // hidden until the menu opens
}

void MainMenuManager::OnStart() { OpenLater(); }

Routine MainMenuManager::OpenLater() {
    co_await NextFrame{};
    ToggleMenu(true);
}

void MainMenuManager::ToggleMenu(bool enabled) {
    IsInMenu = enabled;
    if (!_instance) return;
    if (SelfDrivingBoat::Instance) SelfDrivingBoat::Instance->ToggleBoat(false);
    if (enabled)
        OpenMenu();
    else
        MusicManager::StopMusic(MenuMusic);
    TopCanvasManager::Instance()->HidePopupConnection();
    _instance->_menuCam->object.SetActive(enabled);
    CanvasManager::ToggleMenuUI(enabled, true);
}

// Leaving the session may call OpenMenu again, from a listener that hears of the session's end.
void MainMenuManager::OpenMenu() {
    PauseManager::TogglePause(false);
    GameFramework::UIManager::CloseAll();
    _instance->_enterGame.Stop();
    IsStartingGame = false;
    ButtonManager::ResetStartRequest();
    MusicManager::PlayMusic(MenuMusic);
    SteamManager::LeaveLobby(); // saves the world, so this comes before the list of worlds is read
    SaveManager::LoadAllServers();
    DurorOzudiMode::ReturnToMenu();
    HudCanvases::ToggleUIDisabled(false);
    ShaderManager::ToggleSunset(false);
    CanvasManager::ToggleBlackscreen(false, true);
    CanvasManager::ToggleUnderwaterImage(false);
}

static const char* ReasonOfEnd() {
    if (ConnectionManager::NobodyHosts) return "NobodyHosts";
    switch (Network::LastFarewell()) {
    case Farewell::GameIsFull:
        return "GameIsFull";
    case Farewell::OtherVersion:
        return "OtherVersion";
    case Farewell::NoGuests:
        return "NoGuests";
    default:
        if (MainMenuManager::IsStartingGame) return "EntryFailed";
        return Network::LastFarewell() == Farewell::HostLeft ? "HostLeft" : "ConnectionLost";
    }
}

void MainMenuManager::OnConnectionLost() {
    const std::string& reason = LocalizationManager::Text(ReasonOfEnd());
    ToggleMenu(true);
    SecondTipUI::Show(reason);
}

// ---- Entering

bool MainMenuManager::IsLeavingMenu() {
    return IsStartingGame || DurorOzudiMode::Entering || PlacementSceneEntry::IsBusy();
}
bool MainMenuManager::MayLeaveMenu() { return IsInMenu && !PauseManager::IsPaused && !IsLeavingMenu(); }

void MainMenuManager::CrashAnimation() {
    if (!_instance || IsStartingGame) return;
    IsStartingGame = true;
    _instance->_enterGame = _instance->WaitForPlayer();
}

Routine MainMenuManager::WaitForPlayer() {
    double deadline = Time::Real() + LongestWait;
    while (!Player::LocalPlayer || !Player::LocalPlayer->IsClient()) {
        if (Time::Real() >= deadline) {
            const char* problem = DurorOzudiMode::Active ? "ArenaTimeout" : "EntryFailed";
            ToggleMenu(true);
            SecondTipUI::Show(LocalizationManager::Text(problem));
            co_return;
        }
        co_await NextFrame{};
    }
    IsStartingGame = false;
    ToggleMenu(false);
    Player::ToggleLocalPlayer(true);
    HudCanvases::ToggleUIDisabled(false);
    CanvasManager::ToggleBlackscreen(false, true);
}

void MainMenuManager::OnPause() {
    if (IsInMenu) CanvasManager::ToggleMenuUI(!PauseManager::IsPaused, true);
}

Camera* MainMenuManager::MenuCam() { return _instance ? _instance->_menuCam : nullptr; }
