#include "frontend/PauseManager.h"
#include "GameFramework/Setter.h"
#include "core/Server.h"
#include "engine/input/InputActions.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/Control.h"
#include "frontend/ButtonManager.h"
#include "frontend/MainMenuManager.h"
#include "hud/PlayerUI.h"
#include "player/InputBlock.h"
#include "player/Player.h"

FIELDS(PauseManager, _pauseHolder, _closeButton, _backButton, _mainMenuButton, _quitButton)

static InputBlock paused([] { return *PauseManager::IsPaused; });

void PauseManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    for (Button* button : {_closeButton.Get(), _backButton.Get()})
        button->OnClicked.Add(this, [] { TogglePause(false); });
    _mainMenuButton->OnClicked.Add(this, [] { ButtonManager::Instance->MainMenuButton(); });
    _quitButton->OnClicked.Add(this, [] { ButtonManager::Instance->QuitButton(); });
}

void PauseManager::OnStart() {
    InputActions::Get("Pause").OnPerformed.Add(this, [this](const InputContext&) { PauseInput(); });
    TogglePause(false);
}

void PauseManager::TogglePause(bool to) {
    IsPaused = to;
    if (_instance) _instance->OnPause();
    MainMenuManager::OnPause();
    PlayerUI::OnPause();
}

void PauseManager::OnPause() {
    if (!IsPaused) Preferences::Save();
    if (Server::Instance && Player::LocalPlayer)
        Server::Instance->SetIsAfk(Player::LocalPlayer, IsPaused, true);
    _pauseHolder->SetActive(IsPaused);
    _mainMenuButton->object.SetActive(!MainMenuManager::IsInMenu);
    _quitButton->object.SetActive(MainMenuManager::IsInMenu);
}

void PauseManager::OpenOptionsFromUI() {
    if (_instance) TogglePause();
}

// Whatever lies in front is closed first.
void PauseManager::PauseInput() {
    if (!MainMenuManager::IsStartingGame && !ButtonManager::Instance->CloseFrontPanel()) TogglePause();
}
