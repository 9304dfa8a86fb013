#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;
class Label;
class SavedServersView;
class TextField;

// What the main menu's buttons do.
class ButtonManager : public Component {
    COMPONENT(ButtonManager, Component)
public:
    static inline Static<Ref<ButtonManager>> Instance;

    // ---- Worlds
    void StartOrContinueGame(); // opens the panel with the worlds
    void ShowSavedServers();    // opens the list of all worlds, with details
    void CreateAutomaticSave(); // makes a world and plays it
    void LoadServerButton();    // plays the chosen world
    void DeleteServerButton();  // deletes the chosen world
    void SaveServerButton();    // saves the world that is played
    // Makes a world and plays it. Returns false, and shows a tip, if no world can have that name.
    bool BeginCreateServer(const std::string& saveName);
    static void ResetStartRequest();

    // ---- The panel for a world with a name
    void OpenNaming();
    void ProposeName();
    void CreateNewServer();
    void OnServerNameChange();

    // ---- Sessions
    void OpenFriends();
    void JoinLocalLobbyButton(); // joins another player's session on this device
    void JoinByIDButton();
    void OnLobbyIDInputFieldChange();
    void CopyLobbyIDButton();
    void InviteFriendButton();
    void WishlistButton(); // opens the game's page in the store
    void CheatsButton();   // each press switches the developers' cheats on or off, in their builds only
    void MainMenuButton(); // leaves the session
    void QuitButton();

    // ---- Screens
    void OpenOptions(); // or closes them
    void ToggleCharacterCustomization(bool to);
    void BackOrCloseButton(); // ends the pause
    void ClosePanel();        // closes the question or panel in front
    void EnterCottage();
    void EnterArena();
    void ShowTip(const std::string& key);
    void TellRefusal(); // of a save

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Ref<Object> HostGameButtonGroup; // the panel with the worlds
    Ref<SavedServersView> _savedServers;
    Ref<Object> _namingPanel, _friendsPanel, _characterPanel;
    Ref<TextField> _serverNameField, _lobbyIDField;
    Ref<Button> _createServerButton, _joinByIDButton;
    Ref<Label> _cheatsLabel; // says that the cheats are off; may be missing
    uint8_t _cheatButtonPressedAmount = 0;
    bool _startingGame = false; // a world has been started since the menu was opened
};
