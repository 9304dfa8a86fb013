#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;
class SavedServersView;
class TextField;

// What the main menu's buttons do.
class ButtonManager : public Component {
    COMPONENT(ButtonManager, Component)
public:
    static inline Static<Ref<ButtonManager>> Instance;

    // ---- Worlds
    void StartOrContinueGame(); // shows them
    void ShowSavedServers();    // all of them, and what there is to know about each
    void CreateAutomaticSave(); // and plays it
    void LoadServerButton();    // plays the chosen one
    void DeleteServerButton();  // the chosen one
    void SaveServerButton();    // the one that is played
    // Plays a new world. A name that no world can have is refused with a tip, and false.
    bool BeginCreateServer(const std::string& saveName);
    static void ResetStartRequest();

    // ---- The panel for a world with a name
    void OpenNaming();
    void ProposeName();
    void CreateNewServer();
    void OnServerNameChange();

    // ---- Sessions
    void OpenFriends();
    void JoinLocalLobbyButton(); // that of somebody else on this device
    void JoinByIDButton();
    void OnLobbyIDInputFieldChange();
    void CopyLobbyIDButton();
    void InviteFriendButton();
    void MainMenuButton(); // leaves it
    void QuitButton();

    // ---- Screens
    void OpenOptions(); // or closes them
    void ToggleCharacterCustomization(bool to);
    void BackOrCloseButton(); // ends the pause
    void ClosePanel();        // the question or panel in front
    void EnterCottage();
    void EnterArena();
    void ShowTip(const std::string& key);

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Ref<Object> HostGameButtonGroup; // the panel with the worlds
    Ref<SavedServersView> _savedServers;
    Ref<Object> _namingPanel, _friendsPanel, _characterPanel;
    Ref<TextField> _serverNameField, _lobbyIDField;
    Ref<Button> _createServerButton, _joinByIDButton;
    bool _startingGame = false; // a world was asked for since the menu was opened
};
