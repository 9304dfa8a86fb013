#include "frontend/ButtonManager.h"
#include "GameFramework/Setter.h"
#include "GameFramework/UI/CommonTipsUI.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/TopCanvasManager.h"
#include "core/ConnectionManager.h"
#include "core/SaveManager.h"
#include "core/SteamManager.h"
#include "engine/app/App.h"
#include "engine/scene/Methods.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "frontend/LocalizationManager.h"
#include "frontend/MainMenuManager.h"
#include "frontend/OceanSaveNames.h"
#include "frontend/OceanSaveView.h"
#include "frontend/Options.h"
#include "frontend/PauseManager.h"

FIELDS(ButtonManager, HostGameButtonGroup, _namingPanel, _serverNameField, _createServerButton,
       _difficultyText)
METHODS(ButtonManager, StartOrContinueGame, CloseNaming, CreateNewServer, ChangeDifficultyButton,
        JoinLocalLobbyButton, OpenOptions, ShowTip)

static constexpr int Difficulties = 3;

void ButtonManager::OnCreate() { Setter::SetSingleInstance(Instance, this); }

void ButtonManager::OnStart() {
    Options::ApplyAll();
    _serverNameField->OnChanged.Add(this, [this](const std::string&) { OnServerNameChange(); });
    _serverNameField->OnSubmit.Add(this, [this](const std::string&) { CreateNewServer(); });
    ShowDifficulty();
}

void ButtonManager::ShowTip(const std::string& key) { SecondTipUI::Show(LocalizationManager::Text(key)); }

// ---- Worlds

void ButtonManager::StartOrContinueGame() {
    if (_startingGame || !MainMenuManager::IsInMenu) return;
    SaveManager::LoadAllServers();
    HostGameButtonGroup->SetActive(true);
    OceanSaveView::Show(*HostGameButtonGroup);
}

void ButtonManager::ResetStartRequest() {
    if (Instance) Instance->_startingGame = false;
}

void ButtonManager::CreateAutomaticSave() {
    if (_startingGame || !MainMenuManager::IsInMenu) return;
    SaveManager::LoadAllServers();
    BeginCreateServer(OceanSaveNames::Next(SaveManager::ServerSaves));
}

// The new world would take the place of the old one.
static bool IsNameTaken(const std::string& name) {
    const auto& saves = *SaveManager::ServerSaves;
    return std::any_of(saves.begin(), saves.end(), [&](const auto& save) { return save.Name == name; });
}

bool ButtonManager::BeginCreateServer(const std::string& saveName) {
    // Without multiplayer on other devices, worlds are for one player and whoever joins here.
    if (IsNameTaken(saveName) || !SaveManager::CreateServer(saveName, false, false, _selectedDifficulty)) {
        ShowTip("WorldNameRefused");
        return false;
    }
    LoadServerButton();
    return true;
}

void ButtonManager::LoadServerButton() {
    if (!SaveManager::CurServerSave || _startingGame) return;
    _startingGame = true;
    HostGameButtonGroup->SetActive(false);
    _namingPanel->SetActive(false);
    SaveManager::OnServerLoaded();
    SteamManager::CreateLobby();
}

void ButtonManager::DeleteServerButton() {
    SaveManager::DeleteServer();
    SaveManager::LoadAllServers();
}

// ---- A world with a name

static bool IsBlank(std::string_view text) { return text.find_first_not_of(' ') == text.npos; }

void ButtonManager::OpenNaming() {
    _serverNameField->SetText({});
    _namingPanel->SetActive(true);
    _serverNameField->Activate();
}

void ButtonManager::CloseNaming() { _namingPanel->SetActive(false); }

void ButtonManager::OnServerNameChange() {
    _createServerButton->SetInteractable(!IsNameTaken(_serverNameField->Text()));
}

void ButtonManager::CreateNewServer() {
    if (IsBlank(_serverNameField->Text())) return ShowTip("WorldNameMissing");
    BeginCreateServer(_serverNameField->Text());
}

void ButtonManager::ChangeDifficultyButton(bool toNext) {
    int next = static_cast<int>(_selectedDifficulty) + (toNext ? 1 : Difficulties - 1);
    _selectedDifficulty = static_cast<Difficulty>(next % Difficulties);
    ShowDifficulty();
}

void ButtonManager::ShowDifficulty() {
    static constexpr std::string_view names[Difficulties] = {"Easy", "Normal", "Hard"};
    _difficultyText->SetText(LocalizationManager::Text(names[static_cast<int>(_selectedDifficulty)]));
}

// ---- Sessions

void ButtonManager::JoinLocalLobbyButton() {
    ShowTip("LookingForHost");
    ConnectionManager::Instance->JoinOfflineLobby();
}

void ButtonManager::MainMenuButton() {
    SaveManager::SaveLocal();
    MainMenuManager::ToggleMenu(true);
}

void ButtonManager::QuitButton() {
    CommonTipsUI::Show(LocalizationManager::Text("Quit"), LocalizationManager::Text("QuitQuestion"),
                       App::Quit);
}

void ButtonManager::OpenOptions() { PauseManager::OpenOptionsFromUI(); }

void ButtonManager::BackOrCloseButton() { PauseManager::TogglePause(false); }

bool ButtonManager::CloseFrontPanel() {
    if (CommonTipsUI::Decline() || TopCanvasManager::DeclinePopupTip()) return true;
    for (const Ref<Object>& panel : {_namingPanel, HostGameButtonGroup}) {
        if (!panel->IsActive()) continue;
        panel->SetActive(false);
        return true;
    }
    return false;
}
