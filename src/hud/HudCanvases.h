#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class CanvasGroup;

// The canvases that hold the panels of the HUD. A canvas is hidden as long as there is a reason to hide it. The HUD
// belongs to the player's character, so there is none in the menu.
//
// A new panel is a class of its own, in data/Screens/Hud.object.json, with a HudPlace. The panel reads what it shows:
//     void DepthUI::OnFrame() {
//         if (!Player::LocalPlayer) return;
//         float depth = WaterManager::GetWaterInfo(Player::LocalPlayer->Position()).depth;
//         _text->SetText(Format("{0:0} m", depth));
//     }
// It is told only of what happens in a moment, like a hit or a catch: see player/PlayerUI.h.
class HudCanvases : public Component {
    COMPONENT(HudCanvases, Component)
public:
    static inline Static<bool> UIDisabled{false};
    static void ToggleUIDisabled(bool to); // also hides the canvas that is shown in the menu, too

    static Object* Main(); // most panels lie on it; none while there is no HUD
    static bool BossCanvasActive();
    static bool CanBeRead(); // false in the menu, behind a pause, for the dead and in the dark

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    static inline Static<Ref<HudCanvases>> _instance;

    Ref<CanvasGroup> _mainCanvas, _fxCanvas, _bossCanvas;
};
