#include "hud/NpcUI.h"
#include "GameFramework/UI/Appear.h"
#include "GameFramework/UI/UiMath.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/input/InputActions.h"
#include "engine/scene/Time.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "player/InputBlock.h"
#include "player/Player.h"
#include "player/PlayerDying.h"
#include "player/PlayerUI.h"
#include "quests/NPC.h"
#include "quests/NPCBody.h"
#include "texts/LocalizationManager.h"
#include <algorithm>
#include <utility>

FIELDS(NpcUI, _talk, _panel, _npcText, _npcName, _continueButton, _closeButton, _bubbleRoot, _bubbleText,
       _npcTweenTime, _continueCooldown, _bubbleShowTime)

static constexpr float LeastWidth = 320, MostWidth = 1120, Margins = 100; // of the panel
static constexpr float BesideMouth = 0.3f; // metres to the left, where no buttons are

static InputBlock talking([] { return NpcUI::IsTalking && NpcUI::HasAsked; });

void NpcUI::OnCreate() {
    _instance = this;
    PlayerUI::SetNpcText->Add(this, &NpcUI::SetNpcText);
    PlayerUI::SetNpcBubbleText->Add(this, &NpcUI::SetNpcBubbleText);
    _continueButton->OnClicked.Add(this, &NpcUI::Continue);
    _closeButton->OnClicked.Add(this, &NpcUI::Close);
    NPC::OnTalkedWithNPC->Add(this, [] { HasAsked = true; });
    for (const char* action : {"PlayerPickUp", "PlayerJump"})
        InputActions::Get(action).OnPerformed.Add(this, [this](const InputContext&) {
            if (HasAsked) Continue(); // only the player who talks can continue; friends nearby just read
        });
    InputActions::Get("ScreenBack").OnPerformed.Add(this, [this](const InputContext&) { Close(); });
}

// ---- The panel

static std::string_view TitleOf(const NPC& npc) {
    return npc.object.Name().find("Lighthouse") == std::string::npos ? "Islander" : "Lighthouse Keeper";
}

void NpcUI::SetNpcText(const std::string& to, NPC* speaker, bool isLastLine) {
    HideBubble();
    _speaker = speaker;
    _isLastLine = isLastLine;
    _npcText->SetText(to);
    _npcName->SetText(LocalizationManager::Text(TitleOf(*speaker)));
    if (std::exchange(*IsTalking, true)) return;
    _talk->object.SetActive(true);
    float room = ScreenRect::Of(_talk->object).Size().x - Margins;
    _panel->SetSize({std::clamp(room, LeastWidth, MostWidth), _panel->Size().y});
    _talk->SetTakesPointer(true);
    Appear::Fade(_talk, 1, _npcTweenTime);
}

void NpcUI::Close() {
    HasAsked = false;
    if (!std::exchange(*IsTalking, false)) return;
    _talk->SetTakesPointer(false);
    Appear::Fade(_talk, 0, _npcTweenTime).OnDone([this] { _talk->object.SetActive(false); });
}

bool NpcUI::Leave() {
    if (!IsTalking || !HasAsked || !_instance) return false;
    _instance->Close();
    return true;
}

void NpcUI::Continue() {
    if (!IsTalking || Time::Real() < _nextContinueTime) return;
    _nextContinueTime = Time::Real() + _continueCooldown;
    if (_isLastLine || !_speaker) return Close();
    _speaker->ContinueDialogue();
}

// ---- The bubble

void NpcUI::SetNpcBubbleText(const std::string& to, NPC* speaker) {
    Close();
    _bubbleSpeaker = speaker;
    _bubbleText->SetText(to);
    Object* bubble = &_bubbleRoot->object;
    Appear::PopUp(bubble);
    Tween::Delay(bubble, _bubbleShowTime, [this] { HideBubble(); });
}

void NpcUI::HideBubble() {
    Tween::Cancel(&_bubbleRoot->object);
    _bubbleRoot->object.SetActive(false);
    _bubbleSpeaker = nullptr;
}

void NpcUI::OnLateFrame() {
    bool isListening = _speaker && _speaker->IsHeard() && !(*Player::LocalPlayer)->Dying()->IsDead();
    if (IsTalking && !isListening) Close();
    const Camera* camera = *GameInfo::CurCamera;
    if (!_bubbleSpeaker || !camera) return;
    Vec3 beside = camera->object.Right() * BesideMouth;
    Vec3 place = _bubbleSpeaker->Body()->MouthPosForItems() - beside;
    if (!GameFramework::UiMath::OverlayPosition(_bubbleRoot->object, place, *camera)) HideBubble();
}
