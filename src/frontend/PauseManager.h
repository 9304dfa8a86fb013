#pragma once
#include "core/Pause.h"
#include "engine/scene/Component.h"

class Button;

// The pause: the options lie over the game. The world goes on, and the others see that the player is away. Only where
// guests are refused, the time stands still.
class PauseManager : public Component, public Pause {
    COMPONENT(PauseManager, Component)
public:
    static void TogglePause(bool to);
    static void TogglePause() { TogglePause(!IsPaused); }

    // For buttons that open the options, or close them again.
    static void OpenOptionsFromUI();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void OnPause();
    void OnSeverChange(); // some buttons are only there while a session runs
    void PauseInput();
    void BackInput(); // closes a panel or ends the pause, but never begins one

    static inline Static<Ref<PauseManager>> _instance;
    Ref<Object> _pauseHolder;
    Ref<Button> _closeButton;                 // ends the pause
    Ref<Button> _mainMenuButton, _quitButton; // leave the world, and the game
    Ref<Button> _touchLayoutButton;           // shown while there are buttons for thumbs
    Ref<Object> _serverTab;                   // shown to a host who may have guests
    Ref<Button> _saveButton, _copyLobbyIDButton, _inviteFriendButton;
    bool _isAway = false;           // another window has the focus
    Ref<Object> _uiDisabledWarning; // the game's screens are switched off, and stay so after the pause
};
