#include "hud/PlayerUI.h"
#include "GameFramework/Setter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "frontend/CanvasManager.h"
#include "frontend/PauseManager.h"
#include "hud/BossUI.h"
#include "hud/DeathPanel.h"
#include "hud/FishingUI.h"
#include "hud/HeldItemUI.h"
#include "hud/IslandUI.h"
#include "hud/ItemUI.h"
#include "hud/MoneyUI.h"
#include "hud/NpcUI.h"
#include "hud/OnHitUI.h"
#include "hud/PlayerKillScore.h"
#include "hud/ThinkingUI.h"
#include "hud/WeaponUI.h"
#include "player/Player.h"
#include "player/PlayerDying.h"
#include "player/PlayerThinking.h"

FIELDS(PlayerUI, _mainCanvas, _fxCanvas, _bossCanvas, _canvasTextTemplate, _deathPanel, _thinkingUI,
       _islandUI, _itemUI, _heldItemUI, _killScoreUI, _onHitUI, _weaponUI, _fishingUI, _moneyUI, _bossUI,
       _npcUI)

void PlayerUI::InitializeLocal(Player*) { Setter::SetSingleInstance(_instance, this); }

// ---- Screens

// Called for each wish to show something, so that the end of one reason doesn't end another.
static bool IsCovered() {
    return PlayerUI::UIDisabled || PauseManager::IsPaused || PlayerThinking::IsThinking;
}

void PlayerUI::Show(Ref<CanvasGroup> PlayerUI::*canvas, bool visible) {
    if (CanvasGroup* group = Find(canvas)) group->SetAlpha(visible && !IsCovered() ? 1 : 0);
}

void PlayerUI::ToggleMainCanvas(bool to) {
    const Player* player = *Player::LocalPlayer;
    Show(&PlayerUI::_mainCanvas, to && player && !player->Dying()->IsDead());
}

void PlayerUI::ToggleFXCanvas(bool to) { Show(&PlayerUI::_fxCanvas, to); }
void PlayerUI::ToggleBossCanvas(bool to) { Show(&PlayerUI::_bossCanvas, to); }

void PlayerUI::ToggleUIDisabled(bool to) {
    UIDisabled = to;
    ToggleMainCanvas(!to);
    ToggleFXCanvas(!to);
    ToggleBossCanvas(!to);
    CanvasManager::TogglePermaCanvas(!to);
}

void PlayerUI::OnPause() {
    ToggleMainCanvas(!PauseManager::IsPaused);
    ToggleFXCanvas(!PauseManager::IsPaused);
    ToggleBossCanvas(!PauseManager::IsPaused);
}

void PlayerUI::OnToggleThinking() {
    OnPause();
    Tell(&PlayerUI::_thinkingUI, &ThinkingUI::ToggleThinking);
}

void PlayerUI::ScrollThinkingPage(int pages) {
    Tell(&PlayerUI::_thinkingUI, &ThinkingUI::ScrollThinkingPage, pages);
}

Object* PlayerUI::MainCanvasTrans() { return &_instance->_mainCanvas->object; }
Object* PlayerUI::FXCanvasTrans() { return &_instance->_fxCanvas->object; }
Label* PlayerUI::CanvasTextTemplate() { return _instance->_canvasTextTemplate; }
bool PlayerUI::BossCanvasActive() { return _instance->_bossCanvas->Alpha() == 1; }

// ---- Panels

void PlayerUI::ToggleDeathUI(bool to) {
    ToggleMainCanvas(!to);
    CloseNpcDialogue();
    if (to)
        Tell(&PlayerUI::_deathPanel, &DeathPanel::Open);
    else
        Tell(&PlayerUI::_deathPanel, &DeathPanel::Close);
}

void PlayerUI::ToggleIslandWarning(bool to) {
    Tell(&PlayerUI::_islandUI, &IslandUI::ToggleIslandWarning, to);
}

void PlayerUI::ShowToast(const std::string& text) {
    Tell(&PlayerUI::_heldItemUI, &HeldItemUI::ShowToast, text);
}

void PlayerUI::SetMoney(int to, int diff, bool gainedMoney) {
    Tell(&PlayerUI::_moneyUI, &MoneyUI::SetMoney, to, diff, gainedMoney);
}

void PlayerUI::ToggleBossUI(bool to) { Tell(&PlayerUI::_bossUI, &BossUI::ToggleBossUI, to); }
void PlayerUI::UpdateBossHp(int current) { Tell(&PlayerUI::_bossUI, &BossUI::UpdateBossHp, current); }

void PlayerUI::SetLookAtText(const LookAtPrompt& prompt) {
    Tell(&PlayerUI::_itemUI, &ItemUI::SetLookAtText, prompt);
}
void PlayerUI::UpdateLookAtText(const std::string& text) {
    Tell(&PlayerUI::_itemUI, &ItemUI::UpdateLookAtText, text);
}
void PlayerUI::SetLookAtColor(Color color) { Tell(&PlayerUI::_itemUI, &ItemUI::SetLookAtColor, color); }
void PlayerUI::HideLookAtText(const std::string& text) {
    Tell(&PlayerUI::_itemUI, &ItemUI::HideLookAtText, text);
}
void PlayerUI::ForceHideLookAtText() { Tell(&PlayerUI::_itemUI, &ItemUI::ForceHideLookAtText); }
std::string_view PlayerUI::LookAtAction() {
    const ItemUI* prompt = Find(&PlayerUI::_itemUI);
    return prompt ? prompt->FirstAction() : "";
}

void PlayerUI::ShowSpecificItemInfo(const std::string& info) {
    Tell(&PlayerUI::_heldItemUI, &HeldItemUI::ShowSpecificItemInfo, info);
}
void PlayerUI::HideSpecificItemInfo() { Tell(&PlayerUI::_heldItemUI, &HeldItemUI::HideSpecificItemInfo); }

void PlayerUI::AddKillScore(const std::string& killed, int worth, const std::vector<Bonus>& bonuses) {
    Tell(&PlayerUI::_killScoreUI, &PlayerKillScore::AddKillScore, killed, worth, bonuses);
}
void PlayerUI::AddHitMarker(Vec3 pos, bool killed) {
    Tell(&PlayerUI::_onHitUI, &OnHitUI::AddHitMarker, pos, killed);
}
void PlayerUI::AddDamageNumber(Vec3 pos, int damage, bool killed) {
    Tell(&PlayerUI::_onHitUI, &OnHitUI::AddDamageNumber, pos, damage, killed);
}

void PlayerUI::ToggleSniperUI(bool to) { Tell(&PlayerUI::_weaponUI, &WeaponUI::ToggleSniperUI, to); }
void PlayerUI::SetSniperUI(Vec3 position, float posWeight, float scale) {
    Tell(&PlayerUI::_weaponUI, &WeaponUI::SetSniperUI, position, posWeight, scale);
}
void PlayerUI::ShowInspectInfo(Item* item, const std::string& description) {
    Tell(&PlayerUI::_weaponUI, &WeaponUI::ShowInspectText, item, description);
}

void PlayerUI::SetNpcText(const std::string& to, NPC* speaker, bool isLastLine) {
    Tell(&PlayerUI::_npcUI, &NpcUI::SetNpcText, to, speaker, isLastLine);
}
void PlayerUI::SetNpcBubbleText(const std::string& to, NPC* speaker) {
    Tell(&PlayerUI::_npcUI, &NpcUI::SetNpcBubbleText, to, speaker);
}
void PlayerUI::CloseNpcDialogue() { Tell(&PlayerUI::_npcUI, &NpcUI::Close); }

void PlayerUI::CaughtFishUI(Vec3 pos, bool isDrip) {
    Tell(&PlayerUI::_fishingUI, &FishingUI::CaughtFishUI, pos, isDrip);
}
void PlayerUI::OnBaitChange(int amount, bool increased) {
    Tell(&PlayerUI::_fishingUI, &FishingUI::OnBaitChange, amount, increased);
}
void PlayerUI::OnNewFishCaught(const Creature& creature) {
    Tell(&PlayerUI::_fishingUI, &FishingUI::OnNewFishCaught, creature);
}
