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

    // Something has been chosen: a session, the arena or the cottage. One excludes the others.
    static bool IsLeavingMenu();
    static bool MayLeaveMenu(); // for any of them, now

    // Opening it saves and leaves whatever is played.
    static void ToggleMenu(bool enabled);
    // Closes the menu as soon as the player is there. Called by whoever begins a session.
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
    Ref<Camera> _menuCam; // shows nothing but the screens
    Routine _enterGame;
};
