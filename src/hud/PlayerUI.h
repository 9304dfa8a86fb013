#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class BossUI;
class CanvasGroup;
class Creature;
class DeathPanel;
class FishingUI;
class HeldItemUI;
class IslandUI;
class Item;
class ItemUI;
class Label;
class MoneyUI;
class NPC;
class NpcUI;
class OnHitUI;
class Player;
class PlayerKillScore;
class WeaponUI;
struct Bonus;
class ThinkingUI;
struct LookAtPrompt;

// What a player sees of the game's state, and the one way to it: every call is static, and does nothing while there is
// no HUD. The HUD is part of the player's own objects; data/Screens/Hud.object.json holds its panels.
//
// A new panel takes a field here, with its place in the data file, and one line for each call:
//     void PlayerUI::SetPlayerHp(float percent) { Tell(&PlayerUI::_vitalsUI, &VitalsUI::SetPlayerHp, percent); }
class PlayerUI : public Component {
    COMPONENT(PlayerUI, Component)
public:
    void InitializeLocal(Player* player);

    // ---- Which of its screens show. Each wish is only granted when nothing else speaks against it.
    static void ToggleMainCanvas(bool to); // also hidden while the player is dead
    static void ToggleFXCanvas(bool to);
    static void ToggleBossCanvas(bool to);
    static inline Static<bool> UIDisabled{false};
    static void ToggleUIDisabled(bool to);
    static void OnPause();

    // ---- For those who put something on them; only while there is a HUD
    static Object* MainCanvasTrans();
    static Object* FXCanvasTrans();
    static Label* CanvasTextTemplate(); // of texts that float there
    static bool BossCanvasActive();

    static void OnToggleThinking(); // the journal lies over all of them
    static void ScrollThinkingPage(int pages);

    // ---- Panels
    static void ToggleDeathUI(bool to); // in place of all that only the living need
    static void ToggleIslandWarning(bool to);
    static void ShowToast(const std::string& text);
    static void SetMoney(int to, int diff, bool gainedMoney);
    static void ToggleBossUI(bool to);
    static void UpdateBossHp(int current);
    // What the player looks at: see LookAtPrompt.h.
    static void SetLookAtText(const LookAtPrompt& prompt);
    static void UpdateLookAtText(const std::string& text);
    static void SetLookAtColor(Color color);
    static void HideLookAtText(const std::string& text);
    static void ForceHideLookAtText();
    static std::string_view LookAtAction(); // what interacting does with it; empty for nothing
    // What can be done with the thing in the hands.
    static void ShowSpecificItemInfo(const std::string& info);
    static void HideSpecificItemInfo();
    // Something has bitten, there in the world.
    static void CaughtFishUI(Vec3 pos, bool isDrip);
    static void OnBaitChange(int amount, bool increased);
    static void OnNewFishCaught(const Creature& creature); // of a kind that is new to the player
    // What was killed, its worth, and why it counts more.
    static void AddKillScore(const std::string& killed, int worth, const std::vector<Bonus>& bonuses);
    // The local player has hit something there.
    static void AddHitMarker(Vec3 pos, bool killed);
    static void AddDamageNumber(Vec3 pos, int damage, bool killed);
    // The view through a scope: see WeaponUI.h.
    static void ToggleSniperUI(bool to);
    static void SetSniperUI(Vec3 position, float posWeight, float scale);
    // What an islander says: to this player, who goes on to the next line; or by the way.
    static void SetNpcText(const std::string& to, NPC* speaker, bool isLastLine);
    static void SetNpcBubbleText(const std::string& to, NPC* speaker);
    static void CloseNpcDialogue();
    static void ShowInspectInfo(Item* item, const std::string& description);

private:
    template<class Part> static Part* Find(Ref<Part> PlayerUI::*part) {
        PlayerUI* hud = *_instance;
        return hud ? (hud->*part).Get() : nullptr;
    }
    template<class Panel, class... Parameters, class... Arguments> static void
    Tell(Ref<Panel> PlayerUI::*panel, void (Panel::*method)(Parameters...), const Arguments&... arguments) {
        if (Panel* found = Find(panel)) (found->*method)(arguments...);
    }
    static void Show(Ref<CanvasGroup> PlayerUI::*canvas, bool visible);

    static inline Static<Ref<PlayerUI>> _instance;

    Ref<CanvasGroup> _mainCanvas, _fxCanvas, _bossCanvas;
    Ref<Label> _canvasTextTemplate;
    Ref<DeathPanel> _deathPanel;
    Ref<ThinkingUI> _thinkingUI;
    Ref<IslandUI> _islandUI;
    Ref<ItemUI> _itemUI;
    Ref<HeldItemUI> _heldItemUI;
    Ref<FishingUI> _fishingUI;
    Ref<PlayerKillScore> _killScoreUI;
    Ref<OnHitUI> _onHitUI;
    Ref<WeaponUI> _weaponUI;
    Ref<MoneyUI> _moneyUI;
    Ref<BossUI> _bossUI;
    Ref<NpcUI> _npcUI;
};
