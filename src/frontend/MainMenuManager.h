#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Camera;

// Switches between the main menu and play.
class MainMenuManager : public Component {
    COMPONENT(MainMenuManager, Component)
public:
    static inline Static<bool> IsInMenu{true};
    static inline Static<bool> IsStartingGame{false}; // a session has begun, but its player isn't there yet

    // The player has chosen a session, the arena or the cottage. Until it is left, the others can't be entered.
    static bool IsLeavingMenu();
    static bool MayLeaveMenu(); // whether the player can choose one of them now

    // Opening the menu saves and leaves the session.
    static void ToggleMenu(bool enabled);
    // Closes the menu as soon as the player's character exists. Whoever begins a session calls this.
    static void CrashAnimation();
    static void OnPause();
    static Camera* MenuCam();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    static void OpenMenu();
    static void OnConnectionLost();
    Routine OpenLater();
    Routine WaitForPlayer();

    static inline Static<Ref<MainMenuManager>> _instance;
    Ref<Camera> _menuCam; // draws only the screens, not the world
    Routine _enterGame;
};
