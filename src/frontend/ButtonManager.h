#pragma once
#include "core/Difficulty.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;
class Label;
class TextField;

// What the main menu's buttons do.
class ButtonManager : public Component {
    COMPONENT(ButtonManager, Component)
public:
    static inline Static<Ref<ButtonManager>> Instance;

    // ---- Worlds
    void StartOrContinueGame(); // shows them
    void CreateAutomaticSave(); // and plays it
    void LoadServerButton();    // plays the chosen one
    void DeleteServerButton();  // the chosen one
    // Plays a new world. A name that no world can have is refused with a tip, and false.
    bool BeginCreateServer(const std::string& saveName);
    static void ResetStartRequest();

    // ---- The panel for a world with a name
    void OpenNaming();
    void CloseNaming();
    void CreateNewServer();
    void OnServerNameChange();
    void ChangeDifficultyButton(bool toNext);

    // ---- Sessions
    void JoinLocalLobbyButton(); // that of somebody else on this device
    void MainMenuButton();       // leaves it
    void QuitButton();

    void OpenOptions();       // or closes them
    void BackOrCloseButton(); // ends the pause
    // For Escape: a question or a panel of the menu; false when none is open.
    bool CloseFrontPanel();

    // For ways that aren't open yet.
    void ShowTip(const std::string& key);

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void ShowDifficulty();

    Ref<Object> HostGameButtonGroup; // the panel with the worlds
    Ref<Object> _namingPanel;
    Ref<TextField> _serverNameField;
    Ref<Button> _createServerButton;
    Ref<Label> _difficultyText;
    Difficulty _selectedDifficulty = Difficulty::Default;
    bool _startingGame = false; // a world was asked for since the menu was opened
};
