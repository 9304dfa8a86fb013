#include "hud/NpcUI.h"
#include "GameFramework/UI/Appear.h"
#include "GameFramework/UI/UiMath.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/input/InputActions.h"
#include "engine/scene/Time.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "player/InputBlock.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include "player/PlayerDying.h"
#include "player/PlayerUI.h"
#include "quests/NPC.h"
#include "quests/NPCBody.h"

FIELDS(NpcUI, _panelRoot, _npcText, _npcName, _continueMark, _endMark, _continueButton, _closeButton,
       _bubbleRoot, _bubbleText, _continueCooldown, _bubbleShowTime)

static constexpr float BesideMouth = 0.3f; // metres to the left, where no buttons are

static InputBlock talking([] { return *NpcUI::IsTalking; });

void NpcUI::OnCreate() {
    PlayerUI::SetNpcText->Add(this, &NpcUI::SetNpcText);
    PlayerUI::SetNpcBubbleText->Add(this, &NpcUI::SetNpcBubbleText);
    _continueButton->OnClicked.Add(this, &NpcUI::Continue);
    _closeButton->OnClicked.Add(this, &NpcUI::Close);
    for (const char* action : {"PlayerPickUp", "PlayerJump"})
        InputActions::Get(action).OnPerformed.Add(this, [this](const InputContext&) { Continue(); });
    InputActions::Get("ScreenBack").OnPerformed.Add(this, [this](const InputContext&) { Close(); });
}

void NpcUI::OnDisable() { Close(); }

// ---- Talking

void NpcUI::SetNpcText(const std::string& to, NPC* speaker, bool isLastLine) {
    HideBubble();
    _speaker = speaker;
    _isLastLine = isLastLine;
    _npcText->SetText(to);
    _npcName->SetText(speaker->Name());
    _continueMark->SetActive(!isLastLine);
    _endMark->SetActive(isLastLine);
    _panelRoot->SetActive(true);
    IsTalking = true;
}

void NpcUI::Close() {
    IsTalking = false;
    _panelRoot->SetActive(false);
}

void NpcUI::Continue() {
    if (!IsTalking || Time::Real() < _nextContinueTime) return;
    _nextContinueTime = Time::Real() + _continueCooldown;
    if (_isLastLine || !_speaker) return Close();
    _speaker->ContinueDialogue();
}

// ---- The bubble

void NpcUI::SetNpcBubbleText(const std::string& to, NPC* speaker) {
    if (IsTalking) return;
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
    Player* player = *Player::LocalPlayer;
    if (IsTalking && (!_speaker || !_speaker->IsHeard() || player->Dying()->IsDead())) Close();
    if (IsTalking) player->Camera()->DrawTowards(_speaker->Body()->MouthPosForItems());
    const Camera* camera = *GameInfo::CurCamera;
    if (!_bubbleSpeaker || !camera) return;
    Vec3 beside = camera->object.Right() * BesideMouth;
    Vec3 place = _bubbleSpeaker->Body()->MouthPosForItems() - beside;
    if (!GameFramework::UiMath::OverlayPosition(_bubbleRoot->object, place, *camera)) HideBubble();
}
