#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;
class CanvasGroup;
class Label;
class Picture;
struct SteamRelayNetworkStatus_t;

// The screens around those of play: the main menu's, and what covers or tints everything.
class CanvasManager : public Component {
    COMPONENT(CanvasManager, Component)
public:
    // Also closes whatever was open in the menu.
    static void ToggleMenuUI(bool enabled, bool instant);
    // The one in front; false when none is open.
    static bool CloseMenuPanel();
    static void ToggleBlackscreen(bool to, bool instant, float duration = 3);
    // What stays on the screen during play and in the menu.
    static void TogglePermaCanvas(bool to);
    static void ToggleUnderwaterImage(bool to);

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnRelayStatus(const SteamRelayNetworkStatus_t& status);

    static inline Static<Ref<CanvasManager>> _instance;
    Ref<CanvasGroup> _mainMenuCanvas, _permaCanvas;
    std::vector<Ref<Object>> _allMainMenuButtons; // what can be open in the menu, the front one last
    Ref<Label> _steamRelayText, _versionText;
    Ref<Button> _versionButton;
    Ref<Picture> _underwaterImage, _blackScreen;
};
