#include "hud/HudCanvases.h"
#include "GameFramework/Setter.h"
#include "GameFramework/UI/UIManager.h"
#include "combat/Weapon.h"
#include "engine/ui/Canvas.h"
#include "frontend/CanvasManager.h"
#include "frontend/PauseManager.h"
#include "hud/ThinkingUI.h"
#include "player/Player.h"
#include "player/PlayerDying.h"
#include "player/PlayerHolding.h"
#include "player/PlayerThinking.h"

FIELDS(HudCanvases, _mainCanvas, _fxCanvas, _bossCanvas)

void HudCanvases::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    PlayerThinking::OnThinking->Add(this, [] { GameFramework::UIManager::Open<ThinkingUI>(); });
}

void HudCanvases::ToggleUIDisabled(bool to) {
    UIDisabled = to;
    CanvasManager::TogglePermaCanvas(!to);
}

Object* HudCanvases::Main() { return _instance ? &_instance->_mainCanvas->object : nullptr; }
bool HudCanvases::BossCanvasActive() { return _instance && _instance->_bossCanvas->Alpha() == 1; }

static bool IsCovered() {
    return HudCanvases::UIDisabled || PauseManager::IsPaused || PlayerThinking::IsThinking;
}

bool HudCanvases::CanBeRead() {
    const Player* player = *Player::LocalPlayer;
    return _instance && player && !IsCovered() && !player->Dying()->IsDead() && !CanvasManager::IsDark();
}

static void ShowCanvas(CanvasGroup& canvas, bool visible) {
    float alpha = visible ? 1 : 0;
    if (canvas.Alpha() != alpha) canvas.SetAlpha(alpha); // a change draws the whole canvas anew
}

void HudCanvases::OnLateFrame() {
    const Player* player = *Player::LocalPlayer;
    if (!player) return;
    bool isCovered = IsCovered();
    const Weapon* gun = player->Holding()->HeldGun();
    ShowCanvas(*_mainCanvas, !isCovered && !player->Dying()->IsDead());
    ShowCanvas(*_fxCanvas, !isCovered);
    ShowCanvas(*_bossCanvas, !isCovered && !(gun && gun->Scope()));
}
